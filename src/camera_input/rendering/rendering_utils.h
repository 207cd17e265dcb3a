#pragma once

/// Functions for offering simpler graphics after slow battles.
namespace Vantor::RenderingUtils {

/// Forgets that a battle ran too slowly.
void ClearQualityAdjustmentFlag();
/// Allows offers again, even if the player has declined one.
void ClearQualityAdjustmentIgnoreFlag();
/// Forgets when the player last answered an offer.
void ClearQualityAdjustmentTime();

/// A diagonal of 6.5 inches or more; also true for a screen that does not tell its size.
bool IsAndroidTabletScreenSize();

}  // namespace Vantor::RenderingUtils
