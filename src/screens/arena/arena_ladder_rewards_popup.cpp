#include "screens/arena/arena_ladder_rewards_popup.h"

#include <algorithm>
#include <vector>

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

/// Rows of `EventRewards`, from the best place down.
std::vector<std::string_view> GetTiers(std::string_view arena_event_id, int32_t level) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view key = content.GetString(arena_event_id, EventsColumnId::EventKey, "");
  std::vector<std::string_view> tiers;
  for (const Row& row : content.GetRows(SheetId::EventRewards)) {
    if (row.GetString(EventRewardsColumnId::EventKey) == key &&
        TarvoShared::ArenaUtils::Match(level, row.GetString(EventRewardsColumnId::Levels, ""),
                                       /*is_exact=*/false)) {
      tiers.push_back(row.GetUid());
    }
  }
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
    if (on_back_) on_back_();
  });
}

void ArenaLadderRewardsPopup::Setup(std::function<void()> on_back, std::string_view current_tier) {
  on_back_ = std::move(on_back);
  current_tier_ = current_tier;
}

void ArenaLadderRewardsPopup::OnVisibilityChanged() {
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  if (!IsVisible() || !event) return;
  IListBox& list = GetElements().GetListListBox();
  const TemplatePvpRewardListItemElements* current = nullptr;
  const auto fill_reward = [](const TemplateRewardHDescElements& line,
                              const TarvoShared::Loot& reward) {
    const TemplateRewardElements& item = line.GetRewardTemplate().GetInstance();
    ItemClientUtils::SetItemSprites(item, TarvoShared::View(reward.Uid));
    item.GetRewardItemCountLabel().SetVisible(false);
    line.GetRewardLabelLabel().SetText(GetText(TarvoShared::View(reward.Uid)));
    line.GetRewardCountLabel().SetText(StringFormatUtils::FormatAmount(reward.Quantity));
  };
  FillList(list, tier_template_, GetTiers(event->EventId, PlayerMetaUtils::GetLevel()),
           [&](const TemplatePvpRewardListItemElements& row, std::string_view tier) {
             row.GetRewardLabelLabel().SetText(GetText(
                 StringId::RANK_TITLE_FORMAT, Service::GetContentDatabase().GetString(
                                                  tier, EventRewardsColumnId::Standings, "")));
             row.GetCurrentElement().SetVisible(tier == current_tier_);
             if (tier == current_tier_) current = &row;
             FillList(row.GetRewardListListBox(), reward_template_,
                      ArenaClientUtils::GetTierRewards(tier, event->EventId), fill_reward);
           });
  if (current) list.ScrollToItem(*current);
}

}  // namespace Vantor
