#pragma once

/// For the offer of simpler graphics: what it remembers, and what it asks about the screen.
namespace Vantor::RenderingUtils {

/// That a battle has found the device too slow.
void ClearQualityAdjustmentFlag();
/// That the player is never to be asked again.
void ClearQualityAdjustmentIgnoreFlag();
/// When the player has last answered.
void ClearQualityAdjustmentTime();

/// A diagonal of 6.5 inches or more; also true for a screen that does not tell its size.
bool IsAndroidTabletScreenSize();

}  // namespace Vantor::RenderingUtils
