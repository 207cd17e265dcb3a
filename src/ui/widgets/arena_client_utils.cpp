/*
 * Reads arena events, milestones and reward tiers from the content sheets, and turns them into
 * values that screens can show. The functions keep no state of their own. Rewards pass through
 * `GetTierRewards`, which looks up a row, `GetRewardItems`, which pairs items with counts, and
 * `TryExpandItem`, which resolves a single item into loot. Standings pass through
 * `SplitStandings`, on which both the tier and the check for a single rank build.
 */
#include "ui/widgets/arena_client_utils.h"

#include <algorithm>
#include <string>
#include <vector>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/live_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/math/numbers.h"
#include "platform/text/text.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/arena_rules.h"
#include "shared_support/texts.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::ArenaClientUtils {

namespace {

namespace RewardUtils = TarvoShared::RewardUtils;

std::vector<std::string> SplitStandings(std::string_view reward_id) {
  return Portway::StringUtils::Split(
      Service::GetContentDatabase().GetString(reward_id, EventRewardsColumnId::Standings, ""), "-");
}

int32_t ParseRank(std::string_view text) {
  int32_t rank = 0;
  if (Numbers::ParseInt32(text, rank) != Numbers::ParseResult::Ok) {
    throw ArgumentException(Format("\"{0}\" is no standing", text));
  }
  return rank;
}

}  // namespace

// Maps the event's id to its `EventKey` and collects the milestone rows with that key. The spans
// in the result own nothing, so a milestone must not be used after the arrays they view are gone.
std::vector<ArenaMilestone> GetEventMilestones(std::string_view arena_event_id) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view key = content.GetString(arena_event_id, EventsColumnId::EventKey, "");
  std::vector<ArenaMilestone> milestones;
  for (const Row& row : content.GetRows(SheetId::EventMilestone)) {
    if (row.GetString(EventMilestoneColumnId::EventKey) != key) continue;
    milestones.push_back({row.GetInt(EventMilestoneColumnId::Wins),
                          row.GetStringArray(EventMilestoneColumnId::ItemUids),
                          row.GetIntArray(EventMilestoneColumnId::ItemCounts)});
  }
  // A stable sort keeps milestones with equal wins in the order in which `GetRows` gave them.
  std::ranges::stable_sort(milestones, {}, &ArenaMilestone::Wins);
  return milestones;
}

RewardTier GetEventRewardTier(std::string_view reward_id) {
  const std::vector<std::string> ranks = SplitStandings(reward_id);
  // With one part, `front` and `back` are the same string: "5" gives 5 to 5, and "6-10" gives 6 to
  // 10. "1-2-3" has three parts and goes on to the error.
  if (ranks.size() <= 2) return {ParseRank(ranks.front()), ParseRank(ranks.back())};
  Debug::LogErrorFormat("Incorrect metadata for arena event reward :{0}", reward_id);
  return {};
}

// Counts the parts without parsing them, so "5-5" isn't a single standing although both ends are
// equal.
bool IsSingleStanding(std::string_view reward_id) { return SplitStandings(reward_id).size() == 1; }

void SetAvatar(std::string_view avatar_uid, ISpriteImage& image) {
  if (avatar_uid.empty()) return;
  UIUtils::SetSprite(
      Service::GetContentDatabase().GetString(avatar_uid, AvatarsColumnId::AssetName, ""), image);
}

TarvoShared::LootItems GetRewardItems(std::span<const std::string_view> item_ids,
                                      std::span<const int32_t> item_counts,
                                      std::string_view arena_event_id) {
  // Checked before the loop, which reads both spans at the same index. Surplus counts are ignored.
  if (item_counts.size() < item_ids.size()) throw ArgumentException("A reward has no count");
  TarvoShared::LootItems all;
  for (size_t i = 0; i < item_ids.size(); ++i) {
    const TarvoShared::LootItems loot = TryExpandItem(item_ids[i], item_counts[i], arena_event_id);
    all.insert(all.end(), loot.begin(), loot.end());
  }
  // `TryExpandItem` merges duplicates within one item's loot; this pass merges those that
  // different items have in common.
  return RewardUtils::AggregateDuplicateLoot(all);
}

TarvoShared::LootItems GetTierRewards(std::string_view reward_id, std::string_view arena_event_id) {
  if (reward_id.empty()) return {};
  const Row& tier = Service::GetContentDatabase().GetRow(SheetId::EventRewards, reward_id);
  return GetRewardItems(tier.GetStringArray(EventRewardsColumnId::ItemUids),
                        tier.GetIntArray(EventRewardsColumnId::ItemCounts), arena_event_id);
}

std::string GetRegionName(std::string_view region) {
  if (region.empty()) return "";
  return Service::GetLang().Get("SETTINGS_SERVER_REGION_NAME_" + Text::ToUpper(region));
}

TarvoShared::LootItems TryExpandItem(std::string_view item_id, int32_t quantity,
                                     std::string_view arena_event_id) {
  const std::string_view item =
      TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(item_id, arena_event_id);
  // Each call makes a new generator, so an item's draws don't continue from those of the item
  // before it.
  TarvoShared::SharedRandom random =
      RewardUtils::GetLootRandom(PlayerCommandUtils::GetPlayerId(), PlayerMetaUtils::GetTime());
  return RewardUtils::AggregateDuplicateLoot(RewardUtils::ResolveLootItems(item, quantity, random));
}

}  // namespace Vantor::ArenaClientUtils
