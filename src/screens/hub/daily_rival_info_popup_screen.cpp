#include "screens/hub/daily_rival_info_popup_screen.h"

#include <string>

#include "analytics/analytics.h"
#include "game/game_service.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/player_model.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void DailyRivalInfoPopupScreen::OnGameScreenLoaded() {
  const PvpRivalsElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::DAILY_RIVALS_POPUP_TITLE));
  UpdateInfoButton([] { SendClientEvent(EventId::DailyRivalInfoClicked); });
  elements.GetIntroductionLabel().SetText(GetText(StringId::DAILY_RIVALS_POPUP_DESCRIPTION));
  elements.GetRewardLabel().SetText(GetText(StringId::WINNER_RECEIVES));
  elements.GetVsLabel().SetText(GetText(StringId::VS));
  elements.GetPlayerWinLabel().SetText(GetText(StringId::WINS));
  elements.GetRivalWinLabel().SetText(GetText(StringId::WINS));
  UIUtils::SetSprite(ItemClientUtils::GetItemIcon(TarvoShared::ConstantUtils::Get(
                         TarvoShared::GameConstants::DAILY_RIVAL_REWARD_UID)),
                     elements.GetRewardImage());
  // The popup may still be open at midnight, when another rivalry begins.
  events_.OnClient(EventId::ArenaDataRefreshed, [this] { ShowRivalry(); });
}

void DailyRivalInfoPopupScreen::OnVisibilityChanged() {
  seconds_.Stop();
  if (!IsVisible()) return;
  ShowRivalry();
  seconds_.Start([this](int) { UpdateTimeRemaining(); });
  Analytics::EndRegionDelayed(ProfilerRegionId::PvpDailyRivalLoad);
}

void DailyRivalInfoPopupScreen::ShowRivalry() const {
  const PvpRivalsElements& elements = GetElements();
  const DailyRivalModel& rival = GameService::Get().ArenaDataManager->DailyRivalModel;
  elements.GetRewardCountLabel().SetText(GetText(
      StringId::DAILY_REWARD_POPUP_TEXT, PlayerMetaUtils::GetPlayer()->DailyRival->NextReward));
  elements.GetPlayerNameLabel().SetText(PlayerMetaUtils::GetName());
  elements.GetPlayerWinCountLabel().SetText(std::to_string(PlayerMetaUtils::GetDailyRivalWins()));
  elements.GetRivalNameLabel().SetText(rival.OpponentName);
  elements.GetRivalWinCountLabel().SetText(std::to_string(rival.OpponentWins));
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(), elements.GetPlayerAvatarImage());
  ArenaClientUtils::SetAvatar(rival.OpponentAvatarUid, elements.GetRivalAvatarImage());
  UpdateTimeRemaining();
}

void DailyRivalInfoPopupScreen::UpdateTimeRemaining() const {
  GetElements().GetTimerLabel().SetText(
      GetText(StringId::ENDS_IN,
              StringFormatUtils::FormatTimeUntil(PlayerMetaUtils::GetDailyRivalEndTimestamp())));
}

}  // namespace Vantor
