/*
 * Resolves uids to the characters and squads that a player owns, adds up their power, and changes
 * the player's selection. Lookups by uid go through `GetOwned`, which throws for an unknown one.
 * The update functions check before they write, so a failure leaves the old selection in place.
 */
#include "player_model/rules/team_rules.h"

#include "platform/text/format.h"
#include "player_model/rule_exception.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::AddWrapped;

// An empty uid counts as not found, without a search. The result refers to the entry in `owned`,
// so it must not be used after that entry is removed. `message` is a format whose {0} becomes the
// uid.
template <class T>
static const std::shared_ptr<T>& GetOwned(const RecordMap<T>& owned, std::string_view uid,
                                          GameStatus failure, std::string_view message) {
  const auto* found = uid.empty() ? nullptr : owned.Find(uid);
  if (!found) throw FatalException(failure, Format(message, uid));
  return *found;
}

CharacterData& GetCharacter(const PlayerModel& player, std::string_view character) {
  return *GetOwned(player.Characters, character, GameStatus::PlayerCharacterNotFound,
                   "Player doesn't own {0}");
}

SquadData& GetSquad(const PlayerModel& player, std::string_view squad) {
  return *GetOwned(player.Squads, squad, GameStatus::PlayerSquadNotFound, "Player doesn't own {0}");
}

RecordList<CharacterData> GetCharacterSelection(const PlayerModel& player) {
  RecordList<CharacterData> team;
  for (const OptionalText& uid : player.CharSelection) {
    team.push_back(GetOwned(player.Characters, View(uid), GameStatus::PlayerCharacterNotFound,
                            "Player doesn't own {0}"));
  }
  return team;
}

// The bonus counts once for the team, and not at all without one. A character that is selected
// twice is added twice.
int32_t ComputeTotalPowerFromSelection(const PlayerModel& player) {
  if (player.CharSelection.empty()) return 0;
  int32_t power = player.PowerBonus;
  for (const auto& character : GetCharacterSelection(player)) {
    power = AddWrapped(power, character->GetPowerLevel());
  }
  return power;
}

// Goes through the owned characters themselves, so unlike the sum for the selection it can't fail
// on an unknown uid.
int32_t ComputeTotalPowerFromCollection(const PlayerModel& player) {
  if (player.CharSelection.empty()) return 0;
  int32_t power = player.PowerBonus;
  for (const auto& [uid, character] : player.Characters) {
    power = AddWrapped(power, character->GetPowerLevel());
  }
  return power;
}

// Accepts an empty list and duplicates.
void UpdateCharacterSelection(PlayerModel& player, const TextList& characters) {
  for (const OptionalText& uid : characters) {
    GetOwned(player.Characters, View(uid), GameStatus::PlayerCharacterNotFound,
             "Character {0} doesn't exist");
  }
  player.CharSelection = characters;
}

void UpdateSquadSelection(PlayerModel& player, const OptionalText& squad) {
  if (squad) {
    GetOwned(player.Squads, *squad, GameStatus::PlayerSquadNotFound, "Squad {0} doesn't exist");
  }
  player.SquadSelection = squad;
}

}  // namespace Vantor::TarvoShared
