/*
 * Decides when a player faces a bot, and makes up the bot's name, team and squad. A player's bot
 * level comes from the rows of `PvPBots`, once by battles and once by rating, and a forced row at
 * or above that level means a bot. Names, characters and squads are drawn from the current time,
 * while the team's levels and ranks are set around the averages of the player's own team.
 */
#include "player_model/rules/bots.h"

#include <algorithm>
#include <functional>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "platform/math/numbers.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/context/shared_random.h"
#include "player_model/model/arena.h"
#include "player_model/rules/character_stats.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::BotUtils {

using CharacterStatsUtils::Spread;
using Pellix::Numbers;
using Pellix::Row;

// Picks an index below `max`. The time is part of the seed, so several picks at the same moment
// need different values of `draw`, or they would repeat.
static int32_t Draw(int32_t draw, size_t max) {
  const auto time = static_cast<int32_t>(GetNow());
  return RandomUtils::GetRandomInt(Portway::SharedUtils::AddWrapped(time, draw),
                                   static_cast<int32_t>(max));
}

std::string_view GetRandomBotName() {
  // A draw of 0 is raised to 1, so the lowest row asked for is "mmbot_1".
  const std::string row = "mmbot_" + std::to_string(std::max(1, Draw(0, 100)));
  return GetContent().GetString(row, MatchmakingBotColumnId::Name, "");
}

/// The highest bot level whose minimum in `min_column` is not above `value`.
static int32_t FindBotLevel(Pellix::Column min_column, int64_t value) {
  int32_t level = 0;
  int32_t min = -1;
  for (const Row& row : GetContent().GetRows(SheetId::PvPBots)) {
    const int32_t row_min = row.GetInt(min_column);
    const int32_t row_level = row.GetInt(PvPBotsColumnId::BotLevel);
    // A row counts only if its level is higher and its minimum no lower than those of the last one
    // taken. With minimums 0, 10 and 20 for levels 1, 2 and 3, a value of 15 gives 2; if no row
    // fits, the level is 0.
    if (row_min > value || row_min < min || row_level <= level) continue;
    level = row_level;
    min = row_min;
  }
  return level;
}

int32_t GetBotLevel(int64_t battle_count, int32_t rating) {
  // The lower level decides, so many battles don't make up for a low rating: 3 by battles and 1 by
  // rating give 1.
  return std::min(FindBotLevel(PvPBotsColumnId::MatchNumberMin, battle_count),
                  FindBotLevel(PvPBotsColumnId::RatingMin, rating));
}

bool ShouldMatchWithBot(int64_t battle_count, int32_t rating) {
  const int32_t level = GetBotLevel(battle_count, rating);
  const auto& rows = GetContent().GetRows(SheetId::PvPBots);
  // A forced row at level 2 sends players of levels 0, 1 and 2 to bots.
  return std::any_of(rows.begin(), rows.end(), [&](const Row& row) {
    return row.GetBool(PvPBotsColumnId::ForceBot) && row.GetInt(PvPBotsColumnId::BotLevel) >= level;
  });
}

static double GetAverage(const RecordList<CharacterData>& characters, auto&& get_value) {
  if (characters.empty()) return 0;
  double sum = 0;
  for (const auto& character : characters) sum += std::invoke(get_value, *character);
  return sum / static_cast<double>(characters.size());
}

// An average of 4.5 gives 4, and 5.5 gives 6.
int32_t GetAverageLevel(const RecordList<CharacterData>& characters) {
  return static_cast<int32_t>(
      Numbers::RoundHalfEven(GetAverage(characters, &CharacterData::Level)));
}

int32_t GetAverageRank(const RecordList<CharacterData>& characters) {
  return static_cast<int32_t>(Numbers::RoundHalfEven(GetAverage(characters, &CharacterData::Rank)));
}

int32_t GetAverageSlotLevel(const RecordList<CharacterData>& characters, int slot) {
  return static_cast<int32_t>(GetAverage(
      characters, [&](const CharacterData& character) { return character.GetSlotTier(slot); }));
}

RecordList<CharacterData> GenerateBotControlledCharacterSelection(
    const RecordList<CharacterData>& player_selection) {
  RecordList<CharacterData> team;
  std::vector<std::string> pool = ConstantUtils::GetList(GameConstants::BOT_CHARACTER_LIST);
  int32_t draw = 0;
  while (!pool.empty() && team.size() < Arena::ARENA_CHARACTERS_COUNT) {
    std::string& pick = pool[Draw(draw++, pool.size())];
    team.push_back(std::make_shared<CharacterData>());
    // Set before the swap, after which `pick` refers to another name. Taking each pick out of the
    // pool keeps an entry from being chosen twice.
    team.back()->Uid = pick;
    std::swap(pick, pool.back());
    pool.pop_back();
  }

  const Spread levels{.Average = GetAverageLevel(player_selection),
                      .Range = ConstantUtils::Get(GameConstants::BOT_LEVEL_RANGE)};
  const Spread ranks{.Average = GetAverageRank(player_selection),
                     .Range = ConstantUtils::Get(GameConstants::BOT_RANK_RANGE)};
  // Unlike levels and ranks, upgrades don't follow the player's team.
  const Spread upgrades{.Average = ConstantUtils::Get(GameConstants::BOT_UPGRADE_PERCENT),
                        .Range = ConstantUtils::Get(GameConstants::BOT_UPGRADE_RANGE)};
  for (const auto& character : team) {
    CharacterStatsUtils::SetRankUpgradeLevel(*character, ranks, upgrades, levels, draw);
  }
  return team;
}

OptionalText GenerateBotControlledSquadSelection() {
  const std::vector<std::string> squads = ConstantUtils::GetList(GameConstants::BOT_SQUAD_LIST);
  if (squads.empty()) return std::nullopt;
  return squads[Draw(0, squads.size())];
}

}  // namespace Vantor::TarvoShared::BotUtils
