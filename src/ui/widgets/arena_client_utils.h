#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "player_model/rules/loot_rules.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// The reward for a number of wins within an event of the arena.
struct ArenaMilestone {
  int32_t Wins = 0;
  std::span<const std::string_view> Items;
  std::span<const int32_t> Counts;
};

}  // namespace Vantor

/// The arena's ladder and rewards, as its screens show them.
namespace Vantor::ArenaClientUtils {

/// In ascending order of their wins.
std::vector<ArenaMilestone> GetEventMilestones(std::string_view arena_event_id);

/// The ranks that earn a reward: `MinRank` is the best one, `MaxRank` the worst.
struct RewardTier {
  int32_t MinRank = 0;
  int32_t MaxRank = 0;

  bool operator==(const RewardTier&) const = default;
};

// `reward_id`: a row of the sheet `EventRewards`.
/// The ranks in the column `Standings`, such as "5" or "6-10". Throws if they aren't numbers; with
/// more than two, logs an error and returns 0 to 0.
RewardTier GetEventRewardTier(std::string_view reward_id);
bool IsSingleStanding(std::string_view reward_id);

/// For rows of the ladder: below 0 if the first comes first. Null comes last.
template <class LadderEntry>
int ComparePlayers(const LadderEntry* first, const LadderEntry* second) {
  if (!first || !second) return (second != nullptr) - (first != nullptr);
  return (first->Rank > second->Rank) - (first->Rank < second->Rank);
}

/// The name that players see; empty for an empty `region`.
std::string GetRegionName(std::string_view region);

/// An empty uid leaves the image as it is.
void SetAvatar(std::string_view avatar_uid, ISpriteImage& image);

// A preview of the rewards, with crates opened and one entry for each item. Doesn't grant them.
/// Throws if there are fewer counts than items.
TarvoShared::LootItems GetRewardItems(std::span<const std::string_view> item_ids,
                                      std::span<const int32_t> item_counts,
                                      std::string_view arena_event_id);
/// `reward_id`: a row of the sheet `EventRewards`, or empty for no reward.
TarvoShared::LootItems GetTierRewards(std::string_view reward_id, std::string_view arena_event_id);
TarvoShared::LootItems TryExpandItem(std::string_view item_id, int32_t quantity,
                                     std::string_view arena_event_id);

}  // namespace Vantor::ArenaClientUtils
