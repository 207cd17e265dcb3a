/*
 * Lists the season's reward tiers that match the player's level, best first, and marks the one
 * that holds his rank. `GetTiers` picks and sorts the table rows for the list, while the static
 * `GetTier` finds the single row for one rank and also serves the ladder popup. The list is
 * rebuilt when the popup becomes visible and when arena data arrives while it is open.
 */
#include "screens/arena/arena_ladder_rewards_popup.h"

#include <algorithm>
#include <vector>

#include "backend/client/connection/tarvo_client.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/arena_rules.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/fill_list.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {
namespace {

/// Rows of `EventRewards`, from the best rank down.
std::vector<std::string_view> GetTiers(std::string_view arena_event_id, int32_t level) {
  const ContentDatabase& content = Service::GetContentDatabase();
  // Rows belong to a season through its event key and not its id, so seasons with the same key
  // share their tiers.
  const std::string_view key = content.GetString(arena_event_id, EventsColumnId::EventKey, "");
  std::vector<std::string_view> tiers;
  for (const Row& row : content.GetRows(SheetId::EventRewards)) {
    if (row.GetString(EventRewardsColumnId::EventKey) == key &&
        TarvoShared::ArenaUtils::Match(level, row.GetString(EventRewardsColumnId::Levels, ""),
                                       /*is_exact=*/false)) {
      // These are views and not copies, so they depend on the content data staying loaded.
      tiers.push_back(row.GetUid());
    }
  }
  // Sorts by the lowest rank number of a tier: tiers that start at ranks 11, 1 and 4 come out as
  // 1, 4, 11. Equal ones keep their order in the sheet.
  std::ranges::stable_sort(tiers, {}, [](std::string_view tier) {
    return ArenaClientUtils::GetEventRewardTier(tier).MinRank;
  });
  return tiers;
}

}  // namespace

void ArenaLadderRewardsPopup::OnGameScreenLoaded() {
  SetPopupTitle(GetText(StringId::RANK_REWARDS_POPUP_TITLE));
  UpdateBackButton([this] {
    ClosePopup();
    if (OnBack) OnBack();
  });
  // Another season may begin while the popup is open.
  events_.OnClient(EventId::ArenaDataRefreshed, [this] { OnVisibilityChanged(); });
}

std::string_view ArenaLadderRewardsPopup::GetTier(std::string_view event, int32_t rank) {
  // Negative ranks count as no place too.
  if (rank <= 0) return "";
  return TarvoShared::ArenaUtils::GetArenaRewardId(event, PlayerMetaUtils::GetLevel(), rank);
}

void ArenaLadderRewardsPopup::OnVisibilityChanged() {
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  if (!IsVisible() || !event) return;
  const std::string_view own_tier =
      GetTier(event->EventId, TarvoClient::GetInstance()->GetPlayerRank());
  IListBox& list = GetElements().GetListListBox();
  const TemplatePvpRewardListItemElements* current = nullptr;
  const auto fill_reward = [](const TemplateRewardHDescElements& line,
                              const TarvoShared::Loot& reward) {
    const TemplateRewardElements& item = line.GetRewardTemplate().GetInstance();
    ItemClientUtils::SetItemSprites(item, TarvoShared::View(reward.Uid));
    // The amount goes into the line's own label, so the one inside the item is hidden.
    item.GetRewardItemCountLabel().SetVisible(false);
    line.GetRewardLabelLabel().SetText(GetText(TarvoShared::View(reward.Uid)));
    line.GetRewardCountLabel().SetText(StringFormatUtils::FormatAmount(reward.Quantity));
  };
  FillList(list, tier_template_, GetTiers(event->EventId, PlayerMetaUtils::GetLevel()),
           [&](const TemplatePvpRewardListItemElements& row, std::string_view tier) {
             row.GetRewardLabelLabel().SetText(GetText(
                 StringId::RANK_TITLE_FORMAT, Service::GetContentDatabase().GetString(
                                                  tier, EventRewardsColumnId::Standings, "")));
             row.GetCurrentElement().SetVisible(tier == own_tier);
             if (tier == own_tier) current = &row;
             FillList(row.GetRewardListListBox(), reward_template_,
                      ArenaClientUtils::GetTierRewards(tier, event->EventId), fill_reward);
           });
  // Scrolling waits until all rows exist. `current` stays null if no row is the player's tier, and
  // the list is then not scrolled.
  if (current) list.ScrollToItem(*current);
}

}  // namespace Vantor
