#pragma once

#include "camera_input/damped_spring.h"
#include "core/vantor.h"

namespace Vantor {

/// The camera's position relative to the character that it follows.
struct Vantage {
  float FollowDistance = 0;
  float PlayerHeight = 0;
  /// To the right.
  float LateralOffset = 0;
};

/// The battle camera's settings from the game's constants. Angles are degrees.
struct CameraTunables {
  static CameraTunables Read();

  float DefaultFov = 0;
  Vantage DefaultVantage;
  float MaxHorizontalAngle = 0;
  float MaxUpAngle = 0;
  float MaxDownAngle = 0;
  EasingMethod MoveEasingMethod = EasingMethod::Medium;
  EasingMethod ZoomEasingMethod = EasingMethod::Medium;
  /// Factor for the player's drags at full zoom.
  float ZoomSensitivityFactor = 0;
  /// The share of the angle to a target by which aim assist turns the view.
  float AimAssistAccuracy = 0;
  /// Pixels of a horizontal drag per degree at sensitivity 1. Depends on the screen's size and
  /// density.
  float RotationDampFactor = 1;
};

/// The player's settings for aiming, stored in the preferences. The content defines their defaults.
class AimPreferences {
 public:
  static float GetPrefAimSensitivity();
  static void SetPrefAimSensitivity(float sensitivity);
  static bool GetPrefAimInvertY();
  static void SetPrefAimInvertY(bool is_inverted);
  static bool GetPrefAimAssist();
  static void SetPrefAimAssist(bool is_assisted);
};

}  // namespace Vantor
