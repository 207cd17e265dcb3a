#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// The arena's events follow one another. Each rewards wins (its milestones) and, at the end, the
// player's standing. Times are milliseconds since 1970.

struct EventResult {
  std::string_view EventId;
  int32_t Position = 0;  // Among all events.
  int64_t StartTime = 0;
  int64_t EndTime = 0;
};

namespace ArenaUtils {

/// The event that runs at `time`, if any. The latest event of the content only marks the end of the
/// event before it.
std::optional<EventResult> GetEvent(int64_t time);
/// Returns `item`, or what it is a placeholder for: the shard or upgrade of the event's featured
/// character.
std::string_view ResolveFeaturedCharacterItemId(std::string_view item, std::string_view event);
/// Whether `range`, such as "3-10", "-10" or "3", contains `value`. "3" means 3 and more, or with
/// `is_exact` only 3. Throws `NumberException` for an invalid number.
bool Match(int32_t value, std::string_view range, bool is_exact);
/// The row of `EventRewards` for an account level and a final standing.
std::string_view GetArenaRewardId(std::string_view event, int32_t level, int32_t standing);
/// Opens the crates among `items`, and adds up the quantities by item. `reward` is only used in
/// error messages.
TextMap<int32_t> CalculateRewards(std::string_view player_id, std::string_view event,
                                  std::string_view reward, int64_t time,
                                  std::span<const std::string_view> items,
                                  std::span<const int32_t> counts);
/// Like `CalculateRewards`, for the items of a row of `EventRewards`.
TextMap<int32_t> CalculateRewardsById(std::string_view player_id, std::string_view event,
                                      std::string_view reward, int64_t time);
/// Like `CalculateRewards` without an event, but also grants the rewards.
TextMap<int32_t> GrantRewardById(PlayerModel& player, std::string_view player_id,
                                 std::string_view reward, int64_t time,
                                 std::span<const std::string_view> items,
                                 std::span<const int32_t> counts);

}  // namespace ArenaUtils

/// The reached milestones above the highest claimed one, highest first.
std::vector<std::string_view> GetUnclaimedMilestoneRewards(const PlayerModel& player,
                                                           std::string_view event);
/// Grants and returns the unclaimed milestones. Throws a `ModelException` if `event` is empty.
std::vector<std::string_view> ClaimMilestoneRewards(PlayerModel& player, std::string_view event);
/// Grants the rewards of the previous event, unless the player has claimed them.
void ClaimPreviousEventRewards(PlayerModel& player);

/// Grants the rewards of a won match; a defeat earns none. `eligible_characters`: how many of the
/// characters had rested, since only these earn currency.
ArenaEndResult ProcessArenaRewards(PlayerModel& player, bool did_win, bool has_hero_rivalry,
                                   int32_t eligible_characters);
/// Counts the match in the player's tasks (operations).
void FinishArenaMatch(PlayerModel& player, bool did_win);

}  // namespace Vantor::TarvoShared
