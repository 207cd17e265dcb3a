/*
 * Reads the camera's tuning values from the game constants, and reads and writes the player's
 * aiming choices in the preferences. `CameraTunables::Read` takes a snapshot, so later changes of
 * the constants need another call. The aiming getters look up their values on every call and fall
 * back to a constant while the player has stored nothing.
 */
#include "camera_input/camera_settings.h"

#include <algorithm>
#include <cmath>

#include "content/configs/constants.h"
#include "content/configs/pref_constants.h"
#include "core/utils/string_utils.h"
#include "game/game_utils.h"
#include "platform/rendering/screen.h"
#include "platform/system/preferences.h"

namespace Vantor {
namespace {

// The screen's diagonal in inches separates tablets from phones, and the density then picks the
// low or high variant. For example, 1536 x 2048 pixels at 264 dpi have a diagonal of 2560 pixels,
// or about 9.7 inches, which gives `CAM_ROTATION_DAMP_FACTOR_TABLET_HI`.
const char* GetDampFactorKey() {
  const float dpi = Screen::GetDpi();
  const auto inches = static_cast<float>(std::hypot(Screen::GetWidth(), Screen::GetHeight())) / dpi;
  if (inches > 6.5F) {
    return dpi <= 250 ? "CAM_ROTATION_DAMP_FACTOR_TABLET_LOW"
                      : "CAM_ROTATION_DAMP_FACTOR_TABLET_HI";
  }
  return dpi <= 350 ? "CAM_ROTATION_DAMP_FACTOR_PHONE_LOW" : "CAM_ROTATION_DAMP_FACTOR_PHONE_HI";
}

EasingMethod ReadEasingMethod(std::string_view key) {
  return StringUtils::ParseEnum<EasingMethod>(GameUtils::GetGameConstantAsString(key));
}

// A stored 0 counts as the player's choice and beats a constant that is true. `Has` is needed to
// tell it from a missing preference.
bool ReadAimFlag(std::string_view preference, std::string_view constant) {
  return Preferences::Has(preference) ? Preferences::GetInt(preference) != 0
                                      : GameUtils::GetGameConstantAsBool(constant);
}

}  // namespace

CameraTunables CameraTunables::Read() {
  const auto number = GameUtils::GetGameConstantAsFloat;
  // The lower bound of 0.01 keeps `RotationDampFactor` positive even if the constant is 0 or
  // negative.
  return {
      .DefaultFov = number("CAM_DEFAULT_FOV"),
      .DefaultVantage = {number(Constants::CAM_FOLLOW_DISTANCE), number("CAM_PLAYER_HEIGHT"),
                         number("CAM_LATERAL_OFFSET")},
      .MaxHorizontalAngle = number("CAM_MAX_HORIZONTAL_ANGLE"),
      .MaxUpAngle = number("CAM_MAX_UP_ANGLE"),
      .MaxDownAngle = number("CAM_MAX_DOWN_ANGLE"),
      .MoveEasingMethod = ReadEasingMethod("CAM_MOVE_EASING_METHOD"),
      .ZoomEasingMethod = ReadEasingMethod("CAM_ZOOM_EASING_METHOD"),
      .ZoomSensitivityFactor = number("CAM_ZOOM_SENSITIVITY_FACTOR"),
      .AimAssistAccuracy = number("CAM_AIM_ASSIST_ACCURACY"),
      .RotationDampFactor = std::max(number(GetDampFactorKey()), 0.01F),
  };
}

float AimPreferences::GetPrefAimSensitivity() {
  // The constant is read even if a preference exists, because it is passed as the fallback value.
  return Preferences::GetFloat(PrefConstants::PREF_AIM_SENSITIVITY,
                               GameUtils::GetGameConstantAsFloat("CAM_AIM_SENSITIVITY_DEFAULT"));
}
void AimPreferences::SetPrefAimSensitivity(float sensitivity) {
  Preferences::SetFloat(PrefConstants::PREF_AIM_SENSITIVITY, sensitivity);
}

bool AimPreferences::GetPrefAimInvertY() {
  return ReadAimFlag(PrefConstants::PREF_AIM_INVERT_Y, "CAM_AIM_INVERT_Y_DEFAULT");
}
void AimPreferences::SetPrefAimInvertY(bool is_inverted) {
  // Stored as 1 or 0, which `ReadAimFlag` turns back into a bool. From then on the constant no
  // longer counts for this player.
  Preferences::SetInt(PrefConstants::PREF_AIM_INVERT_Y, is_inverted);
}

bool AimPreferences::GetPrefAimAssist() {
  return ReadAimFlag(PrefConstants::PREF_AIM_ASSIST, "CAM_AIM_ASSIST_DEFAULT");
}
void AimPreferences::SetPrefAimAssist(bool is_assisted) {
  Preferences::SetInt(PrefConstants::PREF_AIM_ASSIST, is_assisted);
}

}  // namespace Vantor
