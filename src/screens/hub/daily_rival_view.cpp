#include "screens/hub/daily_rival_view.h"

#include "game/game_service.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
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
  GetElements().GetDailyRivalButton().OnClick = [this] { OnButtonClick(); };
  GetElements().GetBtnCollectRivalRewardTemplate().GetInstance().GetPrimaryButton().OnClick =
      [this] { OnButtonClick(); };
}

void DailyRivalView::LoadView() {
  events_.OnClient(EventId::ArenaDataRefreshed, [this] {
    should_show_loss_ = GameService::Get().ArenaDataManager->DidPreviousDailyRivalStatusChange;
    Refresh();
  });
  // The first answer comes without a refresh.
  events_.OnClient(EventId::DailyRivalOpponentInfoReceived, [this] { Refresh(); });
  events_.OnClient(EventId::AccountDisplayNameChanged, [this] { UpdatePlayer(); });
  events_.OnClient(EventId::AccountAvatarImageChanged, [this] { UpdatePlayer(); });
  Refresh();
  UpdatePlayer();
}

void DailyRivalView::Refresh() {
  using TarvoShared::ConstantUtils::Get;
  namespace Meta = PlayerMetaUtils;
  const MainMenuElements& elements = GetElements();
  const bool is_active =
      Meta::GetLevel() >= Get(TarvoShared::GameConstants::DAILY_RIVAL_UNLOCK_LEVEL) &&
      GameService::Get().ArenaDataManager->DailyRivalModel.IsOpponentInfoSet;
  elements.GetDailyRivalButton().SetVisible(is_active);
  if (!is_active) return;

  const int status = Meta::GetDailyRivalPreviousStatus();
  should_claim_reward_ = (status == VICTORY_STATUS_WON || status == VICTORY_STATUS_TIED) &&
                         Meta::GetDailyRivalLastClaimedRewardTimestamp() <
                             Meta::GetDailyRivalPreviousVictoryTimestamp();
  should_show_loss_ = should_show_loss_ && status == VICTORY_STATUS_LOST;
  const auto describe = [](std::string_view id) {
    return GetText(id, Meta::GetDailyRivalPreviousWins(),
                   Meta::GetDailyRivalPreviousOpponentWins());
  };
  for (ILabel* title : {&elements.GetYesterdaysRivalWinTitleLabel(),
                        &elements.GetYesterdaysRivalLossTitleLabel()}) {
    title->SetText(GetText(StringId::YESTERDAY_RIVAL));
  }
  elements.GetYesterdaysRivalWinResultLabel().SetText(describe(StringId::WON_YESTERDAY));
  elements.GetYesterdaysRivalLossResultLabel().SetText(describe(StringId::LOST_YESTERDAY));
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
  IButton& button = GetElements().GetDailyRivalButton();
  if (!is_visible || !button.IsVisible()) return;
  UpdateTimeRemaining();
  if (!should_claim_reward_ && !should_show_loss_) return;
  should_show_loss_ = false;
  button.SetAnimatorBool(kYesterdayWin, should_claim_reward_);
  button.SetAnimatorTrigger(kShowYesterday);
}

void DailyRivalView::UpdateTimeRemaining() const {
  GetElements().GetDailyRivalTimerLabel().SetText(
      GetText(StringId::ENDS_IN,
              StringFormatUtils::FormatTimeUntil(PlayerMetaUtils::GetDailyRivalEndTimestamp())));
}

void DailyRivalView::OnButtonClick() {
  if (!should_claim_reward_) return on_click_();
  should_claim_reward_ = false;
  PlayerMetaUtils::ClaimDailyRivalRewards();
  GetElements().GetDailyRivalButton().SetAnimatorTrigger(kShowToday);
}

void DailyRivalView::UpdatePlayer() const {
  GetElements().GetPlayerNameRivalLabel().SetText(PlayerMetaUtils::GetName());
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(),
                              GetElements().GetPlayerAvatarImage());
}

}  // namespace Vantor
