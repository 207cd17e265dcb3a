/*
 * Reads the constants of melee jumps from the game's content and computes the points of a jump.
 * The ground position moves evenly from start to end, while the height follows one eased curve up
 * and another down.
 */
#include "combat/melee/melee_constants.h"

#include <algorithm>

#include "core/utils/easing.h"
#include "game/game_utils.h"

namespace Vantor {

MeleeConstants MeleeConstants::Read() {
  const auto read = GameUtils::GetGameConstantAsFloat;
  return {.PrepJumpTime = read("MELEE_PREP_JUMP_TIME"),
          .JumpTime = read("MELEE_JUMP_TIME"),
          .PrepReturnTime = read("MELEE_PREP_RETURN_TIME"),
          .LandedTime = read("MELEE_LANDED_TIME"),
          .JumpHeight = read("MELEE_JUMP_HEIGHT"),
          .MeleeDistance = read("MELEE_DISTANCE"),
          .MaxJumpDistance = read("MELEE_MAX_JUMP_DISTANCE"),
          .AttackRange = read("MELEE_ATTACK_RANGE")};
}

JumpPoint MeleeConstants::ProcessJumping(const Vector3& from, const Vector3& to, float time) const {
  constexpr float kHalf = 0.5F;
  // Without a jump time the jump is over at once, which also avoids a division by zero. Later
  // times stay at the end point.
  const float t = JumpTime > 0 ? std::clamp(time / JumpTime, 0.F, 1.F) : 1;
  // The exact middle already counts as falling, at full height. At t = 0.75, half of the fall's
  // time has passed and the height is still 7/8 of JumpHeight.
  const bool is_falling = t >= kHalf;
  // The jump must end exactly at `to`. The interpolation could miss it slightly because of
  // rounding.
  return {.GroundPosition = t < 1 ? from + (to - from) * t : to,
          .Height = is_falling ? Easing::CubicEaseIn(t - kHalf, JumpHeight, -JumpHeight, kHalf)
                               : Easing::CubicEaseOut(t, 0, JumpHeight, kHalf),
          .IsFalling = is_falling,
          .IsDone = t >= 1};
}

}  // namespace Vantor
