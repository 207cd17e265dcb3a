/*
 * Shows two leaderboards behind a pair of tabs, with the rewards for the top rank and for the
 * player's own rank. `Fill` redraws it all for the season in `week_`; it runs when the popup
 * becomes visible, when a tab is chosen, and on arena or account events while the popup is
 * visible. `PopulateLeaderboard` fills one list and reports the player's rank in it, and
 * `ShowRewards` turns a rank into reward tiers. The rewards popup is a child screen that takes
 * this one's place and reopens it through `OnBack`.
 */
#include "screens/arena/arena_ladder_popup_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/leaderboard_results.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "game/game_service.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/arena_rules.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/fill_list.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

using TarvoShared::PlayerLeaderboardData;

void ArenaLadderPopupScreen::OnGameScreenLoaded() {
  const PvpLadderElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::RANK_LADDER_POPUP_TITLE));
  UpdateInfoButton([] { SendClientEvent(EventId::ArenaEventInfoClicked); });
  elements.GetErrorTextLabel().SetText(GetText(StringId::PVP_LEADERBOARDS_UNAVAILABLE));
  elements.GetRewardsLabelLabel().SetText(GetText(StringId::REWARDS_TITLE));
  for (const auto& [tab, text, week] :
       {std::tuple(elements.GetBtnLastWeekTemplate(),
                   std::string_view(StringId::PREVIOUS_WEEK_BUTTON), Week::Last),
        std::tuple(elements.GetBtnCurrentWeekTemplate(),
                   std::string_view(StringId::CURRENT_WEEK_BUTTON), Week::Current)}) {
    tab.GetInstance().GetBtnLabel().SetText(GetText(text));
    weeks_.AddRadioButton(tab.GetInstance().GetTabBottomButton(), week);
  }
  rewards_popup_->OnBack = [this] { Open(ScreenMode::Popup); };
  SetUpButton(elements.GetBtnViewAllRewardsTemplate(),
              GetText(StringId::VIEW_ALL_REWARDS_BUTTON_TEXT), [this] {
                rewards_popup_->Open(ScreenMode::Popup);
                SendClientEvent(EventId::ArenaLadderRewardsButtonClicked);
                // Closed but not destroyed, because `OnBack` reopens this same object.
                Close(/*destroy=*/false);
              });
  for (const EventId id :
       {EventId::ArenaDataRefreshed, EventId::AccountDisplayNameChanged,
        EventId::AccountAvatarImageChanged, EventId::AccountPlayerLevelChanged}) {
    // A hidden popup can ignore the event, since it fills itself when it becomes visible.
    events_.OnClient(id, [this] {
      if (IsVisible()) Fill();
    });
  }
}

void ArenaLadderPopupScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  // Each showing starts with the current season, so a choice of the other tab lasts until the
  // popup is hidden.
  week_ = Week::Current;
  Fill();
  // Called after `Fill`, so that the measured region includes the filling of the lists.
  Analytics::EndRegionDelayed(ProfilerRegionId::PvpLeaderboardLoad);
}

void ArenaLadderPopupScreen::Fill() {
  const PvpLadderElements& elements = GetElements();
  const ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  // Without a current season nothing is redrawn, and the lists keep their former rows.
  if (!event) return;
  const bool has_last = !arena.PreviousEventLeaderboard.empty();
  // Both lists are filled whichever tab is chosen; the choice decides which one is visible. The
  // rank in the last season comes from its list, while the current rank comes from the client.
  const int32_t last_rank =
      PopulateLeaderboard(elements.GetListPreviousListBox(), arena.PreviousEventLeaderboard);
  PopulateLeaderboard(elements.GetListListBox(), arena.EventLeaderboard);
  // Must come before `ToggleButton` and the visibility rules below, so that the chosen tab and the
  // visible list agree when there is no last season to show.
  if (!has_last) week_ = Week::Current;
  weeks_.ToggleButton(week_);
  if (!has_last) {
    elements.GetBtnLastWeekTemplate().GetInstance().GetTabBottomButton().SetEnabled(false);
  }

  const bool is_current = week_ == Week::Current;
  // Counted in the filled list and not in the source data, so a leaderboard of nothing but null
  // entries also brings up the error text.
  const bool is_empty = elements.GetListListBox().GetItemCount() == 0;
  elements.GetLadderListElement().SetVisible(is_current && !is_empty);
  elements.GetLadderListPreviousElement().SetVisible(!is_current);
  elements.GetErrorElement().SetVisible(is_current && is_empty);
  elements.GetTimerLabel().SetText(
      is_current ? GetText(StringId::ENDS_IN, StringFormatUtils::FormatTimeUntil(event->EndTime))
                 : GetText(StringId::UI_ARENA_SEASON_OVER));
  if (is_current) {
    return ShowRewards(event->EventId, TarvoClient::GetInstance()->GetPlayerRank());
  }
  // Looks for the season that was running just before this one began: for a start time of 1000 it
  // asks for the season at 999. If none covers that time, the rewards stay as they were.
  const auto last_event = PlayerMetaUtils::GetArenaEvent(event->StartTime - 1);
  if (last_event) ShowRewards(last_event->EventId, last_rank);
}

int32_t ArenaLadderPopupScreen::PopulateLeaderboard(
    IListBox& list, const ArenaDataManager::Leaderboard& players) const {
  // The sort works on a copy, so the order in the shared arena data is untouched. Null entries are
  // still there during the sort, so `ComparePlayers` must cope with them; they are erased before
  // the rows are filled, where `player` is dereferenced.
  ArenaDataManager::Leaderboard sorted = players;
  std::ranges::stable_sort(sorted, [](const auto& first, const auto& second) {
    return ArenaClientUtils::ComparePlayers(first.get(), second.get()) < 0;
  });
  std::erase(sorted, nullptr);
  const std::string own_id = PlayerCommandUtils::GetPlayerId();
  int32_t own_rank = 0;
  const TemplatePvpLadderListItemElements* own_row = nullptr;
  FillList(list, entry_template_, sorted, [&](const auto& row, const auto& player) {
    const bool is_own = player->PlayerId == own_id;
    const TarvoShared::PlayerLeaderboardItem about =
        player->Metadata ? *player->Metadata : TarvoShared::PlayerLeaderboardItem();
    // The loaded ladder may still have the player's old name and picture.
    row.GetNameLabel().SetText(is_own ? PlayerMetaUtils::GetName() : about.Name.value_or(""));
    ArenaClientUtils::SetAvatar(
        is_own ? PlayerMetaUtils::GetCurrentAvatar() : about.AvatarUid.value_or(""),
        row.GetProfilePicTemplate().GetInstance().GetCharacterPortraitImage());
    row.GetPointsLabel().SetText(Service::GetLang().InjectNumericCommas(player->Score));
    row.GetRankLabel().SetText(std::to_string(player->Rank));
    row.GetHighlightImage().SetVisible(is_own);
    if (!is_own) return;
    // The rank is the one stored in the entry, not the row's position. The row's address is used
    // after the loop, so it has to stay valid until the whole list is filled.
    own_rank = player->Rank;
    own_row = &row;
  });
  if (own_row) list.ScrollToItem(*own_row);
  return own_rank;
}

void ArenaLadderPopupScreen::ShowRewards(std::string_view event, int32_t rank) const {
  const PvpLadderElements& elements = GetElements();
  // Empty for a rank of 0; the title then says that the player has, or had, no place, depending on
  // `week_`.
  const std::string_view own_tier = ArenaLadderRewardsPopup::GetTier(event, rank);
  const auto show = [&](IListBox& list, std::string_view tier) {
    FillList(
        list, reward_template_, ArenaClientUtils::GetTierRewards(tier, event),
        [](const auto& item, const TarvoShared::Loot& reward) {
          ItemClientUtils::SetItemSprites(item, TarvoShared::View(reward.Uid));
          item.GetRewardItemCountLabel().SetText(StringFormatUtils::FormatAmount(reward.Quantity));
        });
  };
  // Rank 1 stands for the top tier, looked up at the player's own level like his own tier.
  show(elements.GetTopTierRewardItemsListBox(), ArenaLadderRewardsPopup::GetTier(event, 1));
  show(elements.GetRewardItemsListBox(), own_tier);
  elements.GetRankTitleLabel().SetText(
      own_tier.empty() ? GetText(week_ == Week::Current ? StringId::UI_ARENA_NO_PLACE
                                                        : StringId::UI_ARENA_HAD_NO_PLACE)
                       : GetText(StringId::CURRENT_TIER_REWARD_FORMAT,
                                 Service::GetContentDatabase().GetString(
                                     own_tier, EventRewardsColumnId::Standings, "")));
}

}  // namespace Vantor
