#pragma once

#include <string_view>

/// The parameters that the game sets on figures' animators. Controllers may lack some.
namespace Vantor::AnimationParameters {

using Name = std::string_view;

/// 0 idle, 1 ready to fire or about to be, 2 running.
constexpr Name MOTIVATION = "Motivation";
constexpr Name HAS_COVER = "HasCover";
constexpr Name FACING_LEFT = "FacingIsLeft";
constexpr Name IN_STOP_RANGE = "InStopRange";
/// Set by screens that show a figure.
constexpr Name IDLE_ONLY = "IdleOnly";

// Degrees
constexpr Name YAW = "Yaw";
constexpr Name TILT = "Tilt";
constexpr Name ROTATE_ANGLE = "RotateAngle";
/// The slope of the path.
constexpr Name RUN_ANGLE = "RunAngle";
/// From 0, crouched, to 90, upright.
constexpr Name RUN_TYPE = "RunType";

// Triggers of single moves
constexpr Name RUN_180 = "Run180";
constexpr Name ROTATE_45 = "Rotate45";
constexpr Name TURN_LEFT = "TurnLeft";
constexpr Name TURN_RIGHT = "TurnRight";
constexpr Name DEFLECT = "Deflect";
constexpr Name HURT = "Hurt";

// Triggers of states; all are reset before one is set
constexpr Name TO_RANGED = "ToRanged";
constexpr Name TO_ABILITY = "ToAbility";
constexpr Name TO_INTERACT = "ToInteract";
constexpr Name RELEASE_INTERACT = "ReleaseInteract";
constexpr Name TO_MELEE_ATTACK = "ToMelee";
constexpr Name TO_MELEE_DEFENSE = "ToMeleeDefense";
constexpr Name TO_STATUS_EFFECT = "ToStatusEffect";
constexpr Name DEAD = "Dead";

// Values that choose between variants of an animation
/// Random, 0 to 99.
constexpr Name DEATH_STATE = "DeathState";
/// Random, 1 to 3.
constexpr Name COMBAT_SWIPE = "CombatSwipe";
constexpr Name STATUS_EFFECT_STATE = "StatusEffectState";
/// 0 preparing to leap or rising, 1 falling, 2 striking or landed.
constexpr Name MELEE_STATE = "MeleeState";
constexpr Name MELEE_TARGET_LEFT = "MeleeTargetLeft";
/// How many quarters of its health a walker has lost.
constexpr Name DAMAGE_STATE = "DamageState";

}  // namespace Vantor::AnimationParameters
