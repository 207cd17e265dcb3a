/*
 * Asks the player to rate the game, but not at the moment the reason arises. A reason merely sets
 * a flag, and the next time the main menu appears, the flag is cleared and the dialog shown. The
 * Android and iOS managers share the event handling and differ in their conditions and in the
 * dialog.
 */
#include "screens/settings/rate_game_manager.h"

#include <functional>

#include "core/collections/tuples.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/battle_result.h"
#include "screens/base/choice_popups.h"

namespace Vantor {
namespace {

using TarvoShared::BattleResult;
using namespace TarvoShared::GameConstants;

/// Calls `request` when there is a reason to ask, and `present` when the player is home.
void ObserveReasons(EventObservers& events, const std::function<void()>& request,
                    const std::function<void()>& present) {
  events.OnClient(EventId::MissionResults, [request](const Boxed<BattleResult>& battle) {
    // One star is enough for a win; the mission must also be the last of its adventure.
    const bool is_won = battle.Value.Stars > 0;
    if (is_won &&
        CampaignUtils::IsMissionLastInAdventure(TarvoShared::View(battle.Value.MissionUid))) {
      request();
    }
  });
  events.OnClient(EventId::RateGameRequested, [request] { request(); });
  events.OnClient(EventId::MainMenuShown, [present] { present(); });
}

}  // namespace

AndroidRateGameManager::AndroidRateGameManager() {
  // Without a subscription, this object stays silent for its whole life, even if the conditions
  // change later.
  if (!PlayerMetaUtils::CanAskToRateGame() ||
      !TarvoShared::ConstantUtils::Get(ENABLE_ANDROID_RATE_APP)) {
    return;
  }
  ObserveReasons(
      events_, [this] { RateRequest(); },
      [this] {
        // Clears the flag together with the test, so several reasons before one visit to the menu
        // lead to a single dialog.
        if (std::exchange(has_pending_rate_request_, false)) PresentRateAppDialog();
      });
}

void AndroidRateGameManager::RateRequest() {
  // Tested again, as the answer may have changed since the constructor ran.
  if (PlayerMetaUtils::CanAskToRateGame()) has_pending_rate_request_ = true;
}

void AndroidRateGameManager::PresentRateAppDialog() {
  // The constant may have been switched off since the subscription. The flag is already cleared by
  // now, so the request is dropped, not delayed.
  if (!TarvoShared::ConstantUtils::Get(ENABLE_ANDROID_RATE_APP)) return;
  CreateScreen<RateGamePopupScreen>(/*destroy_on_close=*/true)->Open(ScreenMode::Popup);
  SendClientEvent(EventId::RateGamePresented);
}

IosRateGameManager::IosRateGameManager() {
  if (!TarvoShared::ConstantUtils::Get(ENABLE_IOS_RATE_APP)) return;
  // Unlike on Android, `CanAskToRateGame` isn't consulted, neither here nor when a reason arises.
  ObserveReasons(
      events_, [this] { has_pending_rate_request_ = true; },
      [this] {
        if (std::exchange(has_pending_rate_request_, false)) PresentRateAppDialog();
      });
}

void IosRateGameManager::PresentRateAppDialog() {
  if (!TarvoShared::ConstantUtils::Get(ENABLE_IOS_RATE_APP)) return;
  // The platform shows its own dialog, and no `RateGamePresented` event is sent from here.
  GameService::Get().DevicePlatformController->ShowNativeRateAppDialog();
}

}  // namespace Vantor
