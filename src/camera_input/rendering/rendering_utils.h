#pragma once

/// Functions for offering simpler graphics after slow battles.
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
