/*
 * Answers questions about characters and squads from content rows, and fills characters with
 * random progress. The lookups take a uid or a number and keep no state; a cost is read with the
 * uid that the matching uid function returns. `SetRankUpgradeLevel` changes the character it is
 * given and takes its numbers from `Draw`, whose counter belongs to the caller and is passed on
 * from one character to the next.
 */
#include "player_model/rules/character_stats.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "platform/math/numbers.h"
#include "player_model/context/shared_context.h"
#include "player_model/context/shared_random.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Portway::SharedUtils::AddWrapped;

namespace CharacterStatsUtils {

std::string_view GetCharacterShardType(std::string_view character) {
  return GetContent().GetString(character, CharactersColumnId::Shard, "");
}

bool IsCollectible(std::string_view character) {
  return !GetContent().GetString(character, CharactersColumnId::DevelopmentStatus, "").empty();
}

bool IsCharacterReleased(std::string_view character) {
  // An empty uid is refused before the lookup. A missing date goes on to `IsTimePast`, whereas
  // `IsSquadReleased` stops at it.
  return !character.empty() && DateTimeUtils::IsTimePast(GetContent().GetString(
                                   character, CharactersColumnId::ReleaseTime, ""));
}

bool IsValidHeroRival(std::string_view source, std::string_view target) {
  // Only the source's own list is searched, so a rivalry can hold in one direction and not in the
  // other.
  const auto rivals = GetContent().GetStringArray(source, CharactersColumnId::RivalCharacterIds);
  return std::find(rivals.begin(), rivals.end(), target) != rivals.end();
}

bool HasHeroRivalry(const TextList& sources, const TextList& targets) {
  for (const OptionalText& source : sources) {
    for (const OptionalText& target : targets) {
      if (IsValidHeroRival(View(source), View(target))) return true;
    }
  }
  return false;
}

bool HasSlotAt(int32_t level, int slot) {
  // Level 7 gives the passive slot but not yet the destiny slot. Slots other than these two have
  // no minimum level.
  if (slot == CharacterData::SLOT_PASSIVE) return level >= PASSIVE_LEVEL_UNLOCK;
  return slot != CharacterData::SLOT_DESTINY || level >= DESTINY_LEVEL_UNLOCK;
}

static int32_t DivideRoundingUp(int32_t level, int32_t divisor) {
  // Testing the remainder avoids the sum `level + divisor - 1`, which could overflow. With a
  // divisor of 10, level 20 gives 2 and level 21 gives 3.
  return level / divisor + (level % divisor > 0 ? 1 : 0);
}

int32_t GetExpectedCharacterUpgradeLevel(int32_t level) { return DivideRoundingUp(level, 2); }
int32_t GetExpectedCharacterRank(int32_t level) { return DivideRoundingUp(level, 10); }

std::string_view GetRankUid(int32_t rank) { return GetRankRow(rank).GetUid(); }
int32_t GetRankShardsCost(std::string_view rank_uid) {
  return GetContent().GetInt(rank_uid, CharacterRankTableColumnId::Shards);
}
int32_t GetRankCurrencyCost(std::string_view rank_uid) {
  return GetContent().GetInt(rank_uid, CharacterRankTableColumnId::Currency);
}
int32_t GetRankTier(std::string_view rank_uid) {
  return GetContent().GetInt(rank_uid, CharacterRankTableColumnId::Tier);
}
std::string_view GetLevelUid(int32_t level) { return GetLevelRow(level).GetUid(); }
int32_t GetLevelXpCost(std::string_view level_uid) {
  return GetContent().GetInt(level_uid, CharacterLevelTableColumnId::Xp);
}
std::string_view GetUpgradeTierUid(int32_t tier, std::string_view slot_type) {
  return GetUpgradeTierRow(slot_type, tier).GetUid();
}
int32_t GetUpgradeTierCurrencyCost(std::string_view tier_uid) {
  return GetContent().GetInt(tier_uid, UpgradeSlotsTierTableColumnId::Cost);
}

int32_t GetXpDifference(int32_t from_level, int32_t from_xp, int32_t to_level, int32_t to_xp) {
  if (to_level < from_level) return 0;
  int64_t xp = int64_t{to_xp} - from_xp;
  // Each row holds the experience from the previous level, hence `level + 1`. From level 3 with 40
  // to level 5 with 10, at costs of 100 and 150, the result is 10 - 40 + 100 + 150 = 220.
  for (int32_t level = from_level; level < to_level; level++) {
    xp += GetLevelRow(level + 1).GetInt(CharacterLevelTableColumnId::Xp);
  }
  return Portway::SharedUtils::Saturate(xp);
}

std::shared_ptr<BattlePlayerStats> GetCharacterStats(OptionalText player_id,
                                                     const RecordList<CharacterData>& characters) {
  auto stats = std::make_shared<BattlePlayerStats>();
  stats->PlayerId = std::move(player_id);
  // An empty team thus gets an empty list rather than none.
  stats->Characters.emplace();
  for (const auto& character : characters) {
    stats->Characters->push_back(std::make_shared<BattleEndCharacterStats>());
    stats->Characters->back()->CharacterUid = character->Uid;
  }
  return stats;
}

/// Returns a number from the spread. `draw` is part of the seed, so that successive numbers differ.
static int32_t Draw(Spread spread, int32_t max, int32_t& draw) {
  // Without a range the average is returned unclamped, and `draw` does not advance.
  if (spread.Range < 1) return spread.Average;
  const int32_t seed = AddWrapped(static_cast<int32_t>(GetNow()), draw++);
  const int32_t count = Portway::SharedUtils::Saturate(int64_t{spread.Range} * 2 + 1);
  // An average of 11 and a range of 3 span the seven numbers from 8 to 14. With a maximum of 12
  // the clamp turns 13 and 14 into 12, so the limit comes up more often.
  const int64_t value =
      int64_t{spread.Average} - spread.Range + RandomUtils::GetRandomInt(seed, count);
  return static_cast<int32_t>(std::clamp<int64_t>(value, 1, max));
}

void SetRankUpgradeLevel(CharacterData& character, Spread ranks, Spread upgrades, Spread levels,
                         int32_t& draw) {
  character.Rank = Draw(ranks, MAX_RANK, draw);
  character.Level = Draw(levels, MAX_LEVEL, draw);
  if (!character.SlotTiers) return;
  int slot = 0;
  for (int32_t& tier : *character.SlotTiers) {
    tier = 0;
    // `slot` advances for locked slots too, to stay in step with the tiers. Locked slots keep tier
    // 0 and use no draw.
    if (!HasSlotAt(character.Level, slot++)) continue;
    const float share = static_cast<float>(Draw(upgrades, 100, draw)) / 100.0F;
    const float exact = static_cast<float>(character.Level) * share;
    // A half goes to the even neighbour: 50 percent of level 5 is 2.5 and gives 2, while 50
    // percent of level 7 is 3.5 and gives 4.
    tier = Pellix::Numbers::ToInt32(static_cast<float>(Pellix::Numbers::RoundHalfEven(exact)));
  }
}

}  // namespace CharacterStatsUtils

bool SquadStatsUtils::IsSquadReleased(std::string_view squad) {
  const std::string_view date = GetContent().GetString(squad, SquadsColumnId::ReleaseTime, "");
  return !date.empty() && DateTimeUtils::IsTimePast(date);
}

}  // namespace Vantor::TarvoShared
