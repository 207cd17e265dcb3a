/*
 * Decides whether to offer the player a lower graphics tier, and carries out the answer.
 * Preferences hold the state between runs: a flag that an offer is wanted, a flag that stops all
 * offers, and the time of the last answer. `OfferLowerQuality` checks these from the cheapest exit
 * to the popup, and calls `done` on each path. The answer goes to `OnQualitySettingsReset`, which
 * needs the rendering manager to exist.
 */
#include "app/startup/quality_settings_startup_task.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "camera_input/rendering/rendering_manager.h"
#include "camera_input/rendering/rendering_utils.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/math/numbers.h"
#include "platform/system/clock.h"
#include "platform/system/preferences.h"
#include "player_model/context/game_constants.h"
#include "screens/base/choice_popups.h"

namespace Vantor {

namespace {

int64_t GetDeviceSeconds() { return GameUtils::GetSecondsFromEpoch(Clock::GetUtcNow()); }

bool IsQualityOfferDue() {
  int64_t last_answer = 0;
  const std::string stored =
      Preferences::GetText(PrefConstants::PREF_TIME_SINCE_QUALITY_SETTINGS_RESET);
  // Text that is not a number, such as an empty one, counts as no earlier answer, so the offer is
  // due.
  if (Numbers::ParseInt64(stored, last_answer) != Numbers::ParseResult::Ok) return true;
  const int32_t days = TarvoShared::ConstantUtils::Get(
      Service::GetContentDatabase(), TarvoShared::GameConstants::RESET_QUALITY_SETTINGS_FREQUENCY);
  // With a frequency of 7 days, or 604800 seconds, an answer at 1000000 makes the next offer due
  // once the clock is past 1604800.
  return last_answer < GetDeviceSeconds() - GameUtils::ConvertDaysToSeconds(days);
}

// The automatic setting is not a step on the scale, so it is handled apart and the device's next
// lower tier is asked for. A fixed tier goes down by one and stops at 0: 3 becomes 2, and 0 stays
// 0.
int ProposeQualityTier() {
  const int tier = RenderingManager::GetRenderQualityTierSetting();
  return tier == DeviceQuality::AUTOMATIC_TIER ? DeviceQuality::GetNextLowestTier()
                                               : std::max(0, tier - 1);
}

// The offer checks only whether this preference exists, not its value, so writing it ends the
// offers for good.
void StopQualityOffers() {
  Preferences::SetInt(PrefConstants::PREF_IGNORE_QUALITY_SETTINGS_RESET, 1);
  RenderingUtils::ClearQualityAdjustmentFlag();
}

// A yes leaves room for another offer after the waiting time, while a no stops them.
void OnQualitySettingsReset(bool is_yes, int tier) {
  if (is_yes) {
    // The tier is set before the analytics call, so that the call comes after the change.
    GameService::GetView().RenderingManager->SetRenderQualityTierSetting(tier);
    Analytics::LogDeviceQualityInfo();
    RenderingUtils::ClearQualityAdjustmentFlag();
  } else {
    StopQualityOffers();
  }
  Preferences::SetText(PrefConstants::PREF_TIME_SINCE_QUALITY_SETTINGS_RESET,
                       Numbers::ToText(GetDeviceSeconds()));
}

}  // namespace

void OfferLowerQuality(const OnStepDone& done) {
  const bool is_enabled = TarvoShared::ConstantUtils::Get(
      Service::GetContentDatabase(), TarvoShared::GameConstants::RESET_QUALITY_SETTINGS_ENABLED);
  // `PREF_RESET_QUALITY_SETTINGS` marks that an offer is wanted. Without it, the player is not
  // asked.
  if (!is_enabled || !Settings::GetInstance().HasReader() ||
      !Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS)) {
    return done();
  }
  if (Preferences::Has(PrefConstants::PREF_IGNORE_QUALITY_SETTINGS_RESET)) {
    RenderingUtils::ClearQualityAdjustmentFlag();
    return done();
  }
  // Nothing is cleared here, so the offer can still be made at a later start, when enough days
  // have passed.
  if (!IsQualityOfferDue()) return done();

  const int tier = ProposeQualityTier();
  // The lowest tier is too coarse for a large screen.
  if (tier == 0 && RenderingUtils::IsAndroidTabletScreenSize()) {
    StopQualityOffers();
    return done();
  }
  const Lang& lang = Service::GetLang();
  // The popup answers later, so the lambda keeps its own copies of `tier` and `done`. The answer
  // is carried out before `done` lets the start-up go on.
  YesNoPopupScreen::ShowYesNoAlert(lang.Get(StringId::UI_RESET_GRAPHICS_QUALITY_TITLE),
                                   lang.Get(StringId::UI_RESET_GRAPHICS_QUALITY_BODY),
                                   [tier, done](bool is_yes) {
                                     OnQualitySettingsReset(is_yes, tier);
                                     done();
                                   });
}

}  // namespace Vantor
