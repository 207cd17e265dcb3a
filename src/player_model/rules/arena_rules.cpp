#include "player_model/rules/arena_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/dated_answer.h"
#include "player_model/rules/loot_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/team_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Pellix::Row;
using Portway::SharedUtils::AddSaturated;
using Portway::SharedUtils::MultiplySaturated;

/// The key that links an event to its milestones and rewards.
static std::string_view GetEventKey(std::string_view event) {
  return GetContent().GetString(event, EventsColumnId::EventKey, "");
}

namespace ArenaUtils {

static std::optional<EventResult> FindEvent(int64_t time) {
  // The extreme start and end give way to the first real dates found, and -1 makes the first
  // started event position 0.
  EventResult found = {.EventId = {}, .Position = -1, .StartTime = INT64_MIN, .EndTime = INT64_MAX};
  for (const Row& row : GetContent().GetRows(SheetId::Events)) {
    const std::string_view date = row.GetString(EventsColumnId::StartTime, "");
    if (date.empty()) continue;
    const int64_t start = DateTimeUtils::ParseTime(date);
    if (start > time) {
      // The event ends when the next one starts. With starts at 100, 200 and 300 and a time of
      // 250, the result is position 1, from 200 to 300.
      found.EndTime = std::min(found.EndTime, start);
      continue;
    }
    // Counts each event that has started, including those older than the best one so far, so it
    // must come before the next test.
    found.Position++;
    // Of two events with the same start, the later row wins.
    if (start < found.StartTime) continue;
    found.EventId = row.GetUid();
    found.StartTime = start;
  }
  // There is no event before the first start, and none after the last one, since nothing would end
  // it. The last dated row therefore only closes the event before it.
  if (found.Position < 0 || found.EndTime == INT64_MAX) return std::nullopt;
  return found;
}

std::optional<EventResult> GetEvent(int64_t time) {
  // Each thread has its own `DatedAnswer`, which lives on between calls, so threads don't share
  // this state.
  static thread_local DatedAnswer<std::optional<EventResult>> event({EventsColumnId::StartTime});
  return event.Get(time, [time] { return FindEvent(time); });
}

static std::string_view FindUpgradeOf(std::string_view character) {
  for (const Row& row : GetContent().GetRows(SheetId::InventoryItems)) {
    if (row.GetString(InventoryItemsColumnId::Type) !=
        ConstantUtils::Get(GameConstants::ITEM_TYPE_UPGRADE)) {
      continue;
    }
    // The item only refers to the upgrade's row, and that row names the character. The result is
    // the uid of the item, not of the upgrade.
    const std::string_view upgrade = row.GetString(InventoryItemsColumnId::ItemRefUid, "");
    if (GetContent().GetString(upgrade, CharacterUpgradesColumnId::CharacterUid) == character) {
      return row.GetUid();
    }
  }
  return {};
}

std::string_view ResolveFeaturedCharacterItemId(std::string_view item, std::string_view event) {
  const bool is_upgrade = item == "featuredchar_upgrade";
  // Ordinary items are returned unchanged, so they don't need an event.
  if (!is_upgrade && item != "featuredchar_shard") return item;
  if (event.empty()) {
    throw FatalException(GameStatus::MetaInconsistent,
                         Format("Attempting to reward a {0} without an eventId!", item));
  }
  const std::string_view character =
      GetContent().GetString(event, EventsColumnId::FeaturedChar, "");
  const std::string_view found =
      is_upgrade ? FindUpgradeOf(character) : CharacterStatsUtils::GetCharacterShardType(character);
  return found.empty() ? item : found;
}

// Both bounds are inclusive: "5-10" accepts 5 to 10. A lone "5" accepts 5 and above, or just 5 if
// `is_exact`. Without bounds, a value matches unless `is_exact`.
bool Match(int32_t value, std::string_view range, bool is_exact) {
  const auto parts = Pellix::StringUtils::StringToList(range, "-");
  const std::string& low = parts.front();
  const std::string high = parts.size() == 2 ? parts[1] : "";
  const auto parse = [](const std::string& number) { return Portway::SharedUtils::Parse(number); };
  if (!low.empty() && value < parse(low)) return false;
  if (!high.empty()) return value <= parse(high);
  return !is_exact || (!low.empty() && value == parse(low));
}

std::string_view GetArenaRewardId(std::string_view event, int32_t level, int32_t standing) {
  const std::string_view key = GetEventKey(event);
  // The first fitting row wins, so the order of rows matters where ranges overlap. A lone number
  // is a minimum for levels but an exact place for standings.
  for (const Row& row : GetContent().GetRows(SheetId::EventRewards)) {
    if (row.GetString(EventRewardsColumnId::EventKey) == key &&
        Match(level, row.GetString(EventRewardsColumnId::Levels, ""), /*is_exact=*/false) &&
        Match(standing, row.GetString(EventRewardsColumnId::Standings, ""), /*is_exact=*/true)) {
      return row.GetUid();
    }
  }
  throw FatalException(GameStatus::MetaInconsistent,
                       Format("Can't find reward for level {0} and position {1}, eventId {2}",
                              level, standing, event));
}

TextMap<int32_t> CalculateRewards(std::string_view player_id, std::string_view event,
                                  std::string_view reward, int64_t time,
                                  std::span<const std::string_view> items,
                                  std::span<const int32_t> counts) {
  // The loop below reads both spans by the same index, so they must be equally long.
  if (items.size() != counts.size()) {
    throw FatalException(
        GameStatus::MetaInconsistent,
        Format("Every reward item should have corresponding count. Reward id: {0}", reward));
  }
  TextMap<int32_t> sums;
  // One generator serves the whole loop, so the order of the items can influence what the later
  // ones yield.
  SharedRandom random = RewardUtils::GetLootRandom(player_id, time);
  for (size_t i = 0; i < items.size(); i++) {
    const std::string_view item = ResolveFeaturedCharacterItemId(items[i], event);
    for (const Loot& loot : RewardUtils::ResolveLootItems(item, counts[i], random)) {
      // Equal loot from different items is merged: 30 and 20 of one uid become a single entry of
      // 50. The sum stops at the maximum instead of overflowing.
      const int32_t* sum = sums.Find(View(loot.Uid));
      sums.Set(View(loot.Uid), AddSaturated(sum ? *sum : 0, loot.Quantity));
    }
  }
  return sums;
}

TextMap<int32_t> CalculateRewardsById(std::string_view player_id, std::string_view event,
                                      std::string_view reward, int64_t time) {
  // Only looks up the items and counts; nothing is granted to a player here.
  const Row& row = GetContent().GetRow(SheetId::EventRewards, reward);
  return CalculateRewards(player_id, event, reward, time,
                          row.GetStringArray(EventRewardsColumnId::ItemUids),
                          row.GetIntArray(EventRewardsColumnId::ItemCounts));
}

TextMap<int32_t> GrantRewardById(PlayerModel& player, std::string_view player_id,
                                 std::string_view reward, int64_t time,
                                 std::span<const std::string_view> items,
                                 std::span<const int32_t> counts) {
  TextMap<int32_t> sums = CalculateRewards(player_id, "", reward, time, items, counts);
  const LootItems rewards = RewardUtils::ConvertRewardsToLoot(sums);
  // The whole reward is checked before `Redeem` changes the player.
  ValidateRewards(rewards);
  Redeem(player, rewards);
  return sums;
}

}  // namespace ArenaUtils

std::vector<std::string_view> GetUnclaimedMilestoneRewards(const PlayerModel& player,
                                                           std::string_view event) {
  std::vector<std::string_view> reached;
  // Without an event there is no key to compare, and nothing counts as reached.
  if (event.empty()) return reached;
  const std::string_view key = GetEventKey(event);
  for (const Row& row : GetContent().GetRows(SheetId::EventMilestone)) {
    if (row.GetString(EventMilestoneColumnId::EventKey) == key &&
        row.GetInt(EventMilestoneColumnId::Wins) <= player.Arena->EventWins) {
      reached.push_back(row.GetUid());
    }
  }
  // The removal below relies on this order, highest first. With milestones at 5, 10, 20 and 30
  // wins, 25 event wins and the one at 10 claimed, the sorted list is 20, 10, 5, and only 20
  // remains.
  std::stable_sort(reached.begin(), reached.end(), [](std::string_view a, std::string_view b) {
    return GetContent().GetInt(a, EventMilestoneColumnId::Wins) >
           GetContent().GetInt(b, EventMilestoneColumnId::Wins);
  });
  // Milestones below a claimed one count as claimed.
  reached.erase(std::find_if(reached.begin(), reached.end(),
                             [&](std::string_view milestone) {
                               return Contains(player.Arena->MilestoneRewards, milestone);
                             }),
                reached.end());
  return reached;
}

/// Milestones grant crates unopened.
static LootItems GetMilestoneItems(std::string_view milestone, std::string_view event) {
  const auto items = GetContent().GetStringArray(milestone, EventMilestoneColumnId::ItemUids);
  const auto counts = GetContent().GetIntArray(milestone, EventMilestoneColumnId::ItemCounts);
  if (items.size() != counts.size()) {
    throw FatalException(GameStatus::MetaInconsistent,
                         Format("Reward entry is incorrect for: {0}", milestone));
  }
  LootItems loot;
  for (size_t i = 0; i < items.size(); i++) {
    loot.push_back({.Uid = std::string(ArenaUtils::ResolveFeaturedCharacterItemId(items[i], event)),
                    .Quantity = counts[i]});
  }
  // Checked here so that callers can prepare several milestones before they redeem the first.
  ValidateRewards(loot);
  return loot;
}

std::vector<std::string_view> ClaimMilestoneRewards(PlayerModel& player, std::string_view event) {
  // A missing event is refused, while an event without unclaimed milestones gives an empty list.
  if (event.empty()) {
    throw ModelException(GameStatus::CannotClaimReward, "Can't claim reward: no event is running");
  }
  std::vector<std::string_view> milestones = GetUnclaimedMilestoneRewards(player, event);
  std::vector<LootItems> rewards;
  // All items are resolved before the loop that grants them. An exception for a later milestone
  // would otherwise leave the earlier ones paid out.
  for (const std::string_view milestone : milestones) {
    rewards.push_back(GetMilestoneItems(milestone, event));
  }
  for (size_t i = 0; i < milestones.size(); i++) {
    Redeem(player, rewards[i]);
    // Recording the milestone keeps `GetUnclaimedMilestoneRewards` from offering it again.
    player.Arena->MilestoneRewards.emplace_back(milestones[i]);
  }
  return milestones;
}

void ClaimPreviousEventRewards(PlayerModel& player) {
  const auto results = player.Arena->PreviousEventResults;
  // Nothing is pending, for example because the rewards were claimed before.
  if (!results) return;
  LootItems rewards;
  for (const auto& loot : View(results->RankRewards)) rewards.push_back(*loot);
  // Covers the rank rewards only; `GetMilestoneItems` validates the items that it adds below.
  ValidateRewards(rewards);
  for (const OptionalText& milestone : View(results->MilestoneRewards)) {
    // Resolved against the event of the results, whose featured character may differ from that of
    // the current event.
    const LootItems items = GetMilestoneItems(View(milestone), View(results->EventId));
    rewards.insert(rewards.end(), items.begin(), items.end());
  }
  Redeem(player, rewards);
  // Cleared only after the payout, so an exception above leaves the results to be claimed later.
  player.Arena->PreviousEventResults = nullptr;
}

static LootItems ResolveRivalBonus() {
  const std::string_view reward = ConstantUtils::Get(GameConstants::PVP_RIVAL_REWARD);
  const int32_t amount = ConstantUtils::Get(GameConstants::PVP_RIVAL_AMOUNT);
  // An empty reward or an amount of 0 or less switches the bonus off.
  if (reward.empty() || amount <= 0) return {};
  SharedRandom random = RewardUtils::GetLootRandom();
  return RewardUtils::ResolveLootItems(reward, amount, random);
}

ArenaEndResult ProcessArenaRewards(PlayerModel& player, bool did_win, bool has_hero_rivalry,
                                   int32_t eligible_characters) {
  ArenaEndResult result;
  // The list exists after a defeat, too, even if no characters are selected.
  result.CharacterUpdates.emplace();
  for (const auto& character : GetCharacterSelection(player)) {
    const auto update = std::make_shared<ArenaEndCharacterUpdates>();
    update->CharacterUid = character->Uid;
    // Start and end are equal because this function awards no experience to characters.
    update->FromLevel = update->ToLevel = character->Level;
    update->FromXp = update->ToXp = character->Xp;
    result.CharacterUpdates->push_back(update);
  }
  // A defeat still reports the characters, but earns no currency or bonus.
  if (!did_win) return result;

  result.CurrencyEarned =
      MultiplySaturated(ConstantUtils::Get(GameConstants::PVP_REWARD_AMOUNT), eligible_characters);
  const std::string_view currency = ConstantUtils::Get(GameConstants::PVP_REWARD_UID);
  ValidateReward(currency, result.CurrencyEarned);
  // The bonus is rolled and checked before the currency is added, so that a faulty bonus can't
  // leave the player with half of the reward.
  const LootItems bonus = has_hero_rivalry ? ResolveRivalBonus() : LootItems();
  ValidateRewards(bonus);

  AddResource(player, currency, result.CurrencyEarned);
  Redeem(player, bonus);
  if (!bonus.empty()) {
    // The result has room for one bonus, so it names the last entry; `Redeem` has received them
    // all.
    result.RivalBonusUidEarned = bonus.back().Uid;
    result.RivalBonusAmountEarned = bonus.back().Quantity;
  }
  return result;
}

void FinishArenaMatch(PlayerModel& player, bool did_win) {
  TrackOperation(player, OperationTypes::ARENA_PLAY);
  // A win counts towards both operations, as a match played and as a match won.
  if (did_win) TrackOperation(player, OperationTypes::ARENA_WIN);
}

}  // namespace Vantor::TarvoShared
