/*
 * Removes stored preferences about quality offers, and judges the screen's size from its pixels
 * and density.
 */
#include "camera_input/rendering/rendering_utils.h"

#include "content/configs/pref_constants.h"
#include "core/vantor.h"
#include "platform/rendering/screen.h"
#include "platform/system/preferences.h"

namespace Vantor::RenderingUtils {

void ClearQualityAdjustmentFlag() {
  Preferences::Remove(PrefConstants::PREF_RESET_QUALITY_SETTINGS);
}

void ClearQualityAdjustmentIgnoreFlag() {
  Preferences::Remove(PrefConstants::PREF_IGNORE_QUALITY_SETTINGS_RESET);
}

void ClearQualityAdjustmentTime() {
  Preferences::Remove(PrefConstants::PREF_TIME_SINCE_QUALITY_SETTINGS_RESET);
}

bool IsAndroidTabletScreenSize() {
  constexpr float kTabletDiagonalSizeSquared = 42.25F;
  const float dpi = Screen::GetDpi();
  if (dpi <= 0) return true;
  const float width = static_cast<float>(Screen::GetWidth()) / dpi;
  const float height = static_cast<float>(Screen::GetHeight()) / dpi;
  // Squares are compared, which saves the root: 6.5 * 6.5 = 42.25. At 400 dpi, 1080 by 1920 pixels
  // are 2.7 by 4.8 inches, and 7.29 + 23.04 = 30.33 is too small.
  return width * width + height * height >= kTabletDiagonalSizeSquared;
}

}  // namespace Vantor::RenderingUtils
