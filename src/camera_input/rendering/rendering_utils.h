#pragma once

/// For the offer of simpler graphics: these clear what it has stored, and tell it the size of the
/// screen.
namespace Vantor::RenderingUtils {

/// Forgets that a battle has found the device too slow.
void ClearQualityAdjustmentFlag();
/// Forgets that the player never wants to be asked again.
void ClearQualityAdjustmentIgnoreFlag();
/// Forgets when the player has last answered.
void ClearQualityAdjustmentTime();

/// A diagonal of 6.5 inches or more; also true for a screen that does not tell its size.
bool IsAndroidTabletScreenSize();

}  // namespace Vantor::RenderingUtils
