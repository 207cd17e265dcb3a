/*
 * Makes an AI character aim at its focus target, on purpose sometimes past it. Starting to track
 * chooses an offset from the target's position, either inside a limb or above the head, and that
 * offset stays fixed while the target moves. `Update` then drops targets that can't fight and
 * turns the look point toward target plus offset at a limited speed. Perfect tracking also sets
 * the look point at once. The random numbers come from the simulation's generator, so the number
 * and order of the draws are part of its course.
 */
#include "combat/perception/ai_targeting_component.h"

#include <algorithm>
#include <cmath>

#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/math/trigonometry.h"

namespace Vantor {
namespace {

constexpr int kPercentGranularity = 1000;

// An AI character that is meant to miss aims at a random point above the target's head. These
// constants limit the point's distance from the head's centre, and its direction from there. The
// multipliers refer to the head's radius. Directions are angles in degrees: 180 and 360 are
// horizontal, and 270 is straight up.
constexpr float kMinMissRadiusMultiplier = 1.1F;
constexpr float kMaxMissRadiusMultiplier = 1.25F;
constexpr float kMinBoundMissRadius = 1;
constexpr float kMinCompleteMissAngle = 200;
constexpr float kMaxCompleteMissAngle = 340;

/// Returns true with the probability `success_rate`, from 0 to 1. Always uses one random number,
/// even if the result is certain.
bool RandomRoll(float success_rate) {
  const int draw = Service::GetSim().GetSimRand().Range(0, kPercentGranularity);
  // Rounding up keeps small chances alive: a rate of 0.0004 gives a limit of 1, so a draw of 0
  // still succeeds. A rate of 0 never succeeds, and a rate of 1 always does.
  return static_cast<float>(draw) < std::ceil(success_rate * kPercentGranularity);
}

/// A random number from 0 to 1, including both.
float RandomPercent() {
  const int draw = Service::GetSim().GetSimRand().Range(0, kPercentGranularity + 1);
  return static_cast<float>(draw) / kPercentGranularity;
}

/// A random radius that distributes points evenly over the area of a ring.
float RandomArcRadius(float min_radius, float max_radius) {
  if (max_radius <= min_radius) return min_radius;
  // The share of the full disc's area that the hole takes up. Area grows with the square of the
  // radius, hence the root below. For radii 1 and 2 the share is 0.25, and a random value of 0.5
  // gives a radius of about 1.58 and not 1.5.
  const float hole = (min_radius / max_radius) * (min_radius / max_radius);
  return std::sqrt(hole + RandomPercent() * (1 - hole)) * max_radius;
}

/// A random point on a ring that is perpendicular to `direction`.
Vector3 GetRandomOffsetRelativeTo(const Vector3& direction, float min_radius, float max_radius,
                                  float min_angle, float max_angle) {
  const float angle = (max_angle - min_angle) * RandomPercent() + min_angle;
  const float radius = RandomArcRadius(min_radius, max_radius);
  // This horizontal vector is the direction for angle 0. Turning it around `direction` keeps the
  // point on the ring's plane.
  const Vector3 side = Normalized(Cross(direction, Vector3::Up()));
  return Quaternion::FromAxis(angle, direction) * side * radius;
}

/// Position and size of the target's head or body. All values are 0 if the target has neither.
LimbPose GetCoreLimb(const Entity& target, bool is_upper) {
  const auto* limbs = target.Get<CharacterLimbSimComponent>();
  if (!limbs) return {};
  const auto* limb = is_upper ? limbs->GetUpperCoreLimb() : limbs->GetLowerCoreLimb();
  return limb ? LimbPose{limb->GetColliderCenter(), limb->GetColliderSize()} : LimbPose();
}

}  // namespace

void AITargetingComponent::SetFocusTarget(Entity* target) {
  // Setting the same target again keeps the tracking and its chosen offset.
  if (!target || target != GetFocusTarget()) level_ = TrackingLevel::None;
  focus_target_ = target;
}

void AITargetingComponent::PerfectTrackTarget(bool is_headshot) {
  const auto level = is_headshot ? TrackingLevel::PerfectHeadShot : TrackingLevel::PerfectBodyShot;
  // Repeated calls with the same kind of shot return here, so the aim point isn't drawn anew each
  // time.
  if (!CanTrack() || level_ == level) return;
  level_ = level;
  AimAtLimb(is_headshot);
  if (auto* look = GetAttachedEntity()->Get<LookSimComponent>()) {
    look->CommandLookAt(focus_target_.Find<LocationSimComponent>()->GetPosition() + aim_offset_);
  }
}

void AITargetingComponent::TryTrackTarget(bool is_force_update) {
  const auto* weapon = GetAttachedEntity()->Get<WeaponSimComponent>();
  // Only imperfect tracking blocks a new decision. After a perfect shot, the character decides
  // again even without `is_force_update`.
  if (!CanTrack() || !weapon || (level_ == TrackingLevel::Imperfect && !is_force_update)) return;
  level_ = TrackingLevel::Imperfect;
  const float hit_rate = GameService::Get().ProjectileManager->CalculateHitRate(
      weapon->GetInfo().BaseHitRate, *GetAttachedEntity(), *GetFocusTarget());
  if (RandomRoll(hit_rate)) {
    // This second roll chooses between the upper and lower limb, and takes place only if the shot
    // is meant to hit.
    AimAtLimb(RandomRoll(weapon->GetInfo().AimUpperBody));
  } else {
    AimPastHead();
  }
}

void AITargetingComponent::StopTracking() {
  level_ = TrackingLevel::None;
  aim_offset_ = {};
}

void AITargetingComponent::Update(uint32_t dt) {
  const Entity* target = GetFocusTarget();
  // Clearing the target also resets the level, so `LookAtTarget` never runs with a null target.
  if (!target || !HealthSimComponent::CanFight(*target)) SetFocusTarget(nullptr);
  if (IsTracking()) LookAtTarget(dt);
}

bool AITargetingComponent::CanTrack() const {
  return focus_target_.Find<LocationSimComponent>() &&
         GetAttachedEntity()->Has<LocationSimComponent>();
}

Vector3 AITargetingComponent::GetWayToTarget() const {
  return focus_target_.Find<LocationSimComponent>()->GetPosition() -
         GetAttachedEntity()->Get<LocationSimComponent>()->GetPosition();
}

void AITargetingComponent::AimAtLimb(bool is_head) {
  const auto [center, size] = GetCoreLimb(*GetFocusTarget(), is_head);
  // Half of the smallest side keeps the point within the limb's extent. Without a limb, centre and
  // radius are 0, and the character aims at the target's position itself.
  const float radius = std::min({size.X, size.Y, size.Z}) / 2;
  aim_offset_ = center + GetRandomOffsetRelativeTo(GetWayToTarget(), 0, radius, 0, 360);
}

void AITargetingComponent::AimPastHead() {
  const auto [center, size] = GetCoreLimb(*GetFocusTarget(), true);
  // Here the largest side counts, so that the ring lies outside the head. For a side of 0.5 the
  // radius is 0.25, both limits are raised to 1, and the distance is exactly 1.
  const float radius = std::max({size.X, size.Y, size.Z}) / 2;
  aim_offset_ = center + GetRandomOffsetRelativeTo(
                             GetWayToTarget(),
                             std::max(radius * kMinMissRadiusMultiplier, kMinBoundMissRadius),
                             std::max(radius * kMaxMissRadiusMultiplier, kMinBoundMissRadius),
                             kMinCompleteMissAngle, kMaxCompleteMissAngle);
}

void AITargetingComponent::LookAtTarget(uint32_t dt) {
  auto* look = GetAttachedEntity()->Get<LookSimComponent>();
  if (!look) return;
  if (!CanTrack()) {
    Debug::LogErrorFormat("[LookAtTarget] Invalid entity - FocusTarget! isInPool:{0}",
                          GetFocusTarget()->IsInPool());
    return;
  }
  const Vector3 eye =
      GetAttachedEntity()->Get<LocationSimComponent>()->GetPosition() + look->GetEyeOffset();
  // The way from the eye to the aim point. The eye offset is subtracted because `GetWayToTarget`
  // starts at the character's position.
  const Vector3 wanted = GetWayToTarget() + aim_offset_ - look->GetEyeOffset();
  // The largest turn in this step: at 90 degrees per second, a step of 50 ms allows 4.5 degrees,
  // here in radians.
  const float radians =
      static_cast<float>(dt) * (aim_speed_ * RADIANS_PER_DEGREE) * GameUtils::MS_TO_S;
  look->CommandLookAt(eye +
                      MathUtils::RotateTowards(look->GetPointOfInterest() - eye, wanted, radians));
}

void AITargetingComponent::AddState(StateHash& hash) const {
  hash.Add(focus_target_, level_, aim_offset_, aim_speed_);
}

void AITargetingComponent::OnAttached(Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  // Read once on attaching. A character without this component gets speed 0, so only perfect
  // tracking can turn its aim.
  aim_speed_ = character ? Service::GetContentDatabase().GetFloat(character->CharacterUid,
                                                                  CharactersColumnId::AimSpeed)
                         : 0;
}

void AITargetingComponent::OnDetached(Entity&) {
  StopTracking();
  focus_target_ = {};
}

}  // namespace Vantor
