#include "screens/hub/daily_rival_view.h"

#include <utility>

#include "game/game_service.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/player_model.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {
namespace {

constexpr std::string_view kYesterdayWin = "yesterdayWin";
constexpr std::string_view kShowYesterday = "showYesterday";
constexpr std::string_view kShowToday = "showToday";

}  // namespace

DailyRivalView::DailyRivalView(GameScreen<MainMenuElements>& screen, std::function<void()> on_click)
    : ScreenSubView(screen), on_click_(std::move(on_click)) {
  GetElements().GetRivalLabel().SetText(GetText(StringId::VS));
  GetElements().GetDailyRivalTitleLabel().SetText(GetText(StringId::DAILY_RIVALS));
  for (IButton* button :
       {&GetElements().GetDailyRivalButton(),
        &GetElements().GetBtnCollectRivalRewardTemplate().GetInstance().GetPrimaryButton()}) {
    button->OnClick = lifetime_.Bind([this] { OnButtonClick(); });
  }
}

void DailyRivalView::LoadView() {
  events_.OnClient(EventId::ArenaDataRefreshed, [this] { Refresh(); });
  events_.OnClient(EventId::AccountDisplayNameChanged, [this] { UpdatePlayer(); });
  events_.OnClient(EventId::AccountAvatarImageChanged, [this] { UpdatePlayer(); });
  // The rival may have been received before this screen was loaded.
  Refresh();
  UpdatePlayer();
}

void DailyRivalView::Refresh() {
  using TarvoShared::ConstantUtils::Get;
  namespace Meta = PlayerMetaUtils;
  const MainMenuElements& elements = GetElements();
  const ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  const bool is_active =
      Meta::GetLevel() >= Get(TarvoShared::GameConstants::DAILY_RIVAL_UNLOCK_LEVEL) &&
      arena.DailyRivalModel.IsOpponentInfoSet;
  elements.GetDailyRivalButton().SetVisible(is_active);
  if (!is_active) return;

  if (Meta::GetPlayer()->DailyRival->HasReward()) {
    next_ = Side::Won;
  } else {
    const bool has_lost = Meta::GetDailyRivalPreviousStatus() == VICTORY_STATUS_LOST;
    const bool is_untold = arena.DidPreviousDailyRivalStatusChange || next_ == Side::Lost;
    next_ = is_untold && has_lost ? Side::Lost : Side::Today;
  }
  const int32_t wins = Meta::GetDailyRivalPreviousWins();
  const int32_t rival_wins = Meta::GetDailyRivalPreviousOpponentWins();
  for (ILabel* title : {&elements.GetYesterdaysRivalWinTitleLabel(),
                        &elements.GetYesterdaysRivalLossTitleLabel()}) {
    title->SetText(GetText(StringId::YESTERDAY_RIVAL));
  }
  elements.GetYesterdaysRivalWinResultLabel().SetText(
      GetText(StringId::WON_YESTERDAY, wins, rival_wins, Meta::GetDailyRivalReward()));
  elements.GetYesterdaysRivalLossResultLabel().SetText(GetText(
      wins == rival_wins ? StringId::DRAWN_YESTERDAY : StringId::LOST_YESTERDAY, wins, rival_wins));
  elements.GetBtnCollectRivalRewardTemplate().GetInstance().GetBtnLabel().SetText(
      GetText(StringId::CLAIM_BUTTON_TEXT));
  ShowToday();
  if (GetParentScreen()->IsVisible()) OnVisibilityChanged(true);
}

void DailyRivalView::ShowToday() const {
  const MainMenuElements& elements = GetElements();
  const auto& rival = GameService::Get().ArenaDataManager->DailyRivalModel;
  elements.GetPlayerWinAmountLabel().SetText(
      GetText(StringId::X_WINS_FORMAT, PlayerMetaUtils::GetDailyRivalWins()));
  elements.GetRivalNameLabel().SetText(rival.OpponentName);
  elements.GetRivalWinAmountLabel().SetText(GetText(StringId::X_WINS_FORMAT, rival.OpponentWins));
  ArenaClientUtils::SetAvatar(rival.OpponentAvatarUid, elements.GetRivalAvatarImage());
  UpdateTimeRemaining();
}

void DailyRivalView::OnVisibilityChanged(bool is_visible) {
  // A defeat is shown until the player leaves the hub, as he may not be looking at first.
  if (!is_visible && shown_ == Side::Lost) next_ = Side::Today;
  if (!is_visible || !GetElements().GetDailyRivalButton().IsVisible()) return;
  UpdateTimeRemaining();
  Turn(next_);
  // Only now has the player seen the defeat: the screen may be destroyed before it is visible.
  if (next_ == Side::Lost) {
    GameService::Get().ArenaDataManager->DidPreviousDailyRivalStatusChange = false;
  }
}

void DailyRivalView::Turn(Side side) {
  if (std::exchange(shown_, side) == side) return;
  IButton& button = GetElements().GetDailyRivalButton();
  button.SetAnimatorBool(kYesterdayWin, side == Side::Won);
  button.SetAnimatorTrigger(side == Side::Today ? kShowToday : kShowYesterday);
}

void DailyRivalView::UpdateTimeRemaining() const {
  GetElements().GetDailyRivalTimerLabel().SetText(
      GetText(StringId::ENDS_IN,
              StringFormatUtils::FormatTimeUntil(PlayerMetaUtils::GetDailyRivalEndTimestamp())));
}

void DailyRivalView::OnButtonClick() {
  if (shown_ != Side::Won) return on_click_();
  next_ = Side::Today;
  PlayerMetaUtils::ClaimDailyRivalRewards();
  Turn(next_);
}

void DailyRivalView::UpdatePlayer() const {
  GetElements().GetPlayerNameRivalLabel().SetText(PlayerMetaUtils::GetName());
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(),
                              GetElements().GetPlayerAvatarImage());
}

}  // namespace Vantor
