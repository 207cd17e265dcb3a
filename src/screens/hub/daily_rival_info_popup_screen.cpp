#include "screens/hub/daily_rival_info_popup_screen.h"

#include <string>

#include "analytics/analytics.h"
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
}

void DailyRivalInfoPopupScreen::OnVisibilityChanged() {
  seconds_.Stop();
  if (!IsVisible()) return;
  const PvpRivalsElements& elements = GetElements();
  elements.GetRewardCountLabel().SetText(GetText(
      StringId::DAILY_REWARD_POPUP_TEXT, PlayerMetaUtils::GetPlayer()->DailyRival->NextReward));
  elements.GetPlayerNameLabel().SetText(PlayerMetaUtils::GetName());
  elements.GetPlayerWinCountLabel().SetText(std::to_string(PlayerMetaUtils::GetDailyRivalWins()));
  elements.GetRivalNameLabel().SetText(rival_.OpponentName);
  elements.GetRivalWinCountLabel().SetText(std::to_string(rival_.OpponentWins));
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(), elements.GetPlayerAvatarImage());
  ArenaClientUtils::SetAvatar(rival_.OpponentAvatarUid, elements.GetRivalAvatarImage());
  UpdateTimeRemaining();
  seconds_.Start([this](int) { UpdateTimeRemaining(); });
  Analytics::EndRegionDelayed(ProfilerRegionId::PvpDailyRivalLoad);
}

void DailyRivalInfoPopupScreen::UpdateTimeRemaining() const {
  GetElements().GetTimerLabel().SetText(
      GetText(StringId::ENDS_IN,
              StringFormatUtils::FormatTimeUntil(PlayerMetaUtils::GetDailyRivalEndTimestamp())));
}

}  // namespace Vantor
