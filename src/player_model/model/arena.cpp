/*
 * Keeps the characters of recent arena matches in one flat list, oldest first, and derives the
 * last team and the favorite from it.
 */
#include "player_model/model/arena.h"

#include <unordered_map>

#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

static constexpr size_t kHistorySize =
    Arena::MATCH_COUNT_FAVORITE_CHARACTER * Arena::ARENA_CHARACTERS_COUNT;

TextList Arena::GetLastUsedCharacters() const {
  const auto& history = LastCharactersUsedHistory;
  // Without a full team there is none to return, and the subtraction below would leave the list.
  if (history.size() < ARENA_CHARACTERS_COUNT) return {};
  return TextList(history.end() - ARENA_CHARACTERS_COUNT, history.end());
}

void Arena::IncrementWins(int32_t count) {
  EventWins = Portway::SharedUtils::AddSaturated(EventWins, count);
  TotalLifetimeWins += count;
}

void Arena::SetLastUsedCharacters(const TextList& characters) {
  TextList& history = LastCharactersUsedHistory;
  // Makes room by dropping the oldest team, which assumes that each call adds a whole team.
  if (history.size() >= kHistorySize) {
    history.erase(history.begin(), history.begin() + ARENA_CHARACTERS_COUNT);
  }
  history.insert(history.end(), characters.begin(), characters.end());

  // Of characters that were used equally often, picks the one whose oldest use is the most recent.
  std::unordered_map<std::string_view, int> uses;
  // Walks from newest to oldest, and only a higher count replaces the favorite. For A, B, B, A, B
  // reaches 2 first and wins.
  int most = 0;
  for (auto character = history.rbegin(); character != history.rend(); ++character) {
    const int count = ++uses[View(*character)];
    if (count <= most) continue;
    most = count;
    FavoriteCharacterUid = *character;
  }
}

}  // namespace Vantor::TarvoShared
