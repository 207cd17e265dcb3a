/*
 * Chooses the direction in which an entity should face and hands it to the entity's rotation
 * component as a destination. The simpler behaviors try one or two sources in a fixed order, such
 * as the point of interest, the current leg of the path or the normal of the destination spot. The
 * humanoid behavior first reduces the entity's state to one modifier and picks the source from
 * that. It also remembers between updates whether the character was walking, walked in reverse or
 * has aimed, because these decide what the same present state leads to. If no source applies, no
 * new destination is set.
 */
#include "combat/motion/rotation_behaviors.h"

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "core/utils/math_utils.h"
#include "entities/characters/character_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/state_hash.h"

namespace Vantor {
namespace {

/// The speed at which humanoids turn to aim, in degrees per second. It is high, because shots don't
/// wait until the turn has ended.
constexpr float kHumanoidAimRotationSpeed = 720;

/// The ability of an entity with this tag doesn't affect how the entity turns.
constexpr std::string_view kLockLookTag = "_lockLook";

NodePoint* GetSpot(const Entity& entity) {
  const auto* nodes = entity.Get<NodeMovementComponent>();
  return nodes ? nodes->GetNodeDestinationSpot() : nullptr;
}

/// Turns the entity in the direction of its movement. Returns false if it isn't moving.
bool FaceWay(const Entity& entity, RotationSimComponent& rotation) {
  const auto* movement = entity.Get<MovementSimComponent>();
  if (!movement || !movement->IsMoving()) return false;
  // The direction comes from the two ends of the leg and not from the entity's position, so it
  // stays the same along the whole leg.
  const Leg& leg = movement->GetLeg();
  rotation.SetDestinationFacing(leg.GetDestination() - leg.GetStart());
  return true;
}

/// Turns the entity toward the point at which it looks. Returns false if it has no look or location
/// component.
bool FacePointOfInterest(const Entity& entity, RotationSimComponent& rotation) {
  const auto* look = entity.Get<LookSimComponent>();
  const auto* location = entity.Get<LocationSimComponent>();
  if (!look || !location) return false;
  rotation.SetDestinationFacing(look->GetPointOfInterest() - location->GetGroundPosition());
  return true;
}

// Faces along the leap until the attacker has arrived, then back against it, also during the
// return. With a leap of (0, 0, 4) and a target that isn't on the left, the destination changes
// from (0, 0, 4) to (0, 0, -4).
void FaceMeleeTarget(const MeleeAttack& attack, RotationSimComponent& rotation) {
  const Vector3 leap = attack.DestinationPos - attack.OriginPos;
  const bool has_arrived = attack.CurrentState == MeleeState::Attacking ||
                           attack.CurrentState == MeleeState::PrepReturn ||
                           attack.CurrentState == MeleeState::Returning;
  if (!has_arrived) {
    rotation.SetDestinationFacing(leap);
  } else if (!attack.TargetOnLeft) {
    rotation.SetDestinationFacing(-leap);
  } else {
    // The attacker turns around by 179 degrees. A turn by exactly 180 degrees would always go to
    // the right, but the target is on the left.
    Vector3 axis = Cross(leap, Vector3::Right());
    // The cross product is zero if the leap is parallel to the right axis or has no length, and a
    // zero vector can't serve as a rotation axis.
    if (Dot(axis, axis) == 0) axis = Vector3::Up();
    rotation.SetDestinationFacing(Quaternion::FromAxis(-179, axis) * leap);
  }
}

// Sets a destination only when the state and the flag fit together: turning back once the attacker
// is no longer faced, or facing the attacker once the flag says so. In other phases the
// destination is left alone.
void FaceAttacker(const MeleeDefense& defense, RotationSimComponent& rotation) {
  if (defense.CurrentState == MeleeDefenseState::TurnBack && !defense.IsFacingAttacker) {
    rotation.SetDestinationFacing(defense.OriginalFacingDir);
  } else if (defense.CurrentState == MeleeDefenseState::FaceAttacker && defense.IsFacingAttacker) {
    rotation.SetDestinationFacing(defense.AttackerFacingDir);
  }
}

// Requires enabled cover and compares the type of the destination spot. The entity's position
// isn't compared.
bool IsAtNodeSpot(const Entity& entity, NodePointType type) {
  const auto* cover = entity.Get<CoverUserComponent>();
  const NodePoint* spot = GetSpot(entity);
  return cover && cover->IsEnabled() && spot && spot->Type == type;
}

}  // namespace

void MechoidRotationSimBehavior::UpdateDestination(const Entity& entity,
                                                   RotationSimComponent& rotation) {
  // The movement counts only if the look or location component is missing, so a moving entity that
  // has both keeps facing its point of interest.
  if (!FacePointOfInterest(entity, rotation)) FaceWay(entity, rotation);
}

void WalkerRotationSimBehavior::UpdateDestination(const Entity& entity,
                                                  RotationSimComponent& rotation) {
  FaceWay(entity, rotation);
}

void VehicleRotationSimBehavior::UpdateDestination(const Entity& entity,
                                                   RotationSimComponent& rotation) {
  const NodePoint* spot = GetSpot(entity);
  // `FaceWay` must run first, because it sets the destination while the vehicle moves. The normal
  // of the spot takes over only when the vehicle stands still.
  if (!FaceWay(entity, rotation) && spot) rotation.SetDestinationFacing(spot->Normal);
}

void HumanoidRotationSimBehavior::UpdateDestination(const Entity& entity,
                                                    RotationSimComponent& rotation) {
  const Modifier modifier = GetModifier(entity);
  // Aim is looked up only without a modifier, so below `aim` also decides whether the fast turning
  // speed applies.
  const auto aim = modifier == Modifier::None ? GetLookDirection(entity) : std::nullopt;
  switch (modifier) {
    case Modifier::Incapacitated:
      break;
    case Modifier::MeleeAttack:
      // `GetModifier` returns this value only after it has found the component, so the pointer
      // can't be null here. The same holds for the defense below.
      FaceMeleeTarget(entity.Get<MeleeAttackSimComponent>()->GetAttack(), rotation);
      break;
    case Modifier::MeleeDefense:
      FaceAttacker(entity.Get<MeleeDefenseSimComponent>()->GetDefense(), rotation);
      break;
    case Modifier::Ability:
      FacePointOfInterest(entity, rotation);
      break;
    case Modifier::Enroute:
      FollowWay(entity, rotation);
      break;
    case Modifier::None:
      if (aim) {
        rotation.SetDestinationFacing(*aim);
        has_aimed_ = true;
      } else {
        FaceSpot(entity, rotation);
      }
  }
  // An incapacitated character keeps both flags, so a reversal of its order in the meantime is
  // still noticed when it walks on. Other interruptions clear them, and the next walk then starts
  // without a 180 degree turn. `has_aimed_` must survive, because `FaceSpot` needs it after aiming
  // has ended.
  if (modifier != Modifier::Incapacitated && modifier != Modifier::Enroute) {
    was_moving_ = was_reversed_ = false;
  }
  if (aim) {
    rotation.SetCurrentRotationSpeed(kHumanoidAimRotationSpeed);
  } else {
    rotation.ResetRotationSpeed();
  }
  // `FollowWay` may have set the flag in the switch above. It stays set over later updates until
  // the rotation has ended.
  if (!rotation.IsRotating()) is_turning_180_ = false;
}

// The order of the checks is the order of priority. For example, a character with a status effect
// counts as incapacitated even in the middle of a melee attack, and one that uses an ability while
// walking counts as `Ability`. With the tag, the ability is passed over and the movement decides.
HumanoidRotationSimBehavior::Modifier HumanoidRotationSimBehavior::GetModifier(
    const Entity& entity) {
  const auto* buffs = entity.Get<BuffSimComponent>();
  if (buffs && buffs->GetTopStatusEffect() > 0) return Modifier::Incapacitated;
  const auto* attack = entity.Get<MeleeAttackSimComponent>();
  if (attack && attack->IsInMeleeAttack()) return Modifier::MeleeAttack;
  const auto* defense = entity.Get<MeleeDefenseSimComponent>();
  if (defense && defense->IsInMeleeDefense()) return Modifier::MeleeDefense;
  const auto* ability = entity.Get<AbilitySimComponent>();
  if (ability && ability->IsActive()) {
    const auto* tags = entity.Get<TagSimComponent>();
    if (!tags || !tags->HasTag(kLockLookTag)) return Modifier::Ability;
  }
  const auto* movement = entity.Get<MovementSimComponent>();
  // A character that has been stopped on its path can shoot, so it faces its target and not the
  // direction of the path.
  return movement && movement->IsMoving() ? Modifier::Enroute : Modifier::None;
}

void HumanoidRotationSimBehavior::FollowWay(const Entity& entity, RotationSimComponent& rotation) {
  const auto* nodes = entity.Get<NodeMovementComponent>();
  const bool is_reversed = nodes && nodes->GetOrder().IsReversed;
  // A changed direction counts as a 180 degree turn only if the character was already walking. If
  // it walks forward and the next order is reversed, the flag is set and the version goes up once,
  // since `was_reversed_` is then updated.
  if (was_moving_ && is_reversed != was_reversed_) {
    is_turning_180_ = true;
    version_++;
  }
  // Walking ends the sideways pose that `FaceSpot` keeps after aiming.
  has_aimed_ = false;
  was_moving_ = true;
  was_reversed_ = is_reversed;
  rotation.SetDestinationFacing(entity.Get<MovementSimComponent>()->GetLeg().GetDirection());
}

void HumanoidRotationSimBehavior::FaceSpot(const Entity& entity,
                                           RotationSimComponent& rotation) const {
  const NodePoint* spot = GetSpot(entity);
  if (!spot) return;
  const auto is_left = TryGetFacingDirection(entity, NodePointType::CoverCrouching);
  // The side follows from the current facing, so the character settles on the side to which it
  // last aimed. Without earlier aiming, a character in crouching cover gets no new destination
  // here.
  if (has_aimed_ && is_left) {
    // After aiming from crouching cover, the character stays turned sideways.
    const Vector3 right = Cross(Vector3::Up(), spot->Normal);
    rotation.SetDestinationFacing(*is_left ? -right : right);
  } else if (IsAtNodeSpot(entity, NodePointType::CoverStanding) ||
             !entity.Is(&CharacterComponent::CanUseCover)) {
    rotation.SetDestinationFacing(spot->Normal);
  }
}

std::optional<bool> HumanoidRotationSimBehavior::TryGetFacingDirection(const Entity& entity,
                                                                       NodePointType type) {
  if (!entity.Is(&CharacterComponent::CanUseCover)) return std::nullopt;
  if (!IsAtNodeSpot(entity, type)) return std::nullopt;
  const auto* movement = entity.Get<MovementSimComponent>();
  const auto* rotation = entity.Get<RotationSimComponent>();
  const Vector3 direction = movement && movement->IsMoving() ? movement->GetLeg().GetDirection()
                            : rotation                       ? rotation->GetCurrentFacingDir()
                                                             : Vector3();
  // The cross product points to the left of the normal. With a normal of (0, 0, 1) it is (-1, 0,
  // 0), so a direction of (-1, 0, 0) gives 1 and counts as left. A direction straight along the
  // normal gives 0 and counts as right.
  return Dot(direction, Cross(GetSpot(entity)->Normal, Vector3::Up())) > 0;
}

std::optional<Vector3> HumanoidRotationSimBehavior::GetLookDirection(const Entity& entity) const {
  const auto* stance = entity.Get<StanceSimComponent>();
  const auto* look = entity.Get<LookSimComponent>();
  // An entity without a stance component counts as having its weapon up.
  const bool is_weapon_up = !stance || stance->IsWarmingUp() || stance->IsReady();
  if (!faces_aiming_direction_ || !is_weapon_up || !look) return std::nullopt;
  const Vector3& direction = look->GetLookDirection();
  const auto* rotation = entity.Get<RotationSimComponent>();
  const bool is_level = rotation && rotation->IsPitchLocked();
  // A locked pitch drops the vertical part and restores the length: (0, 0.6, 0.8) becomes (0, 0,
  // 1).
  return is_level ? Normalized(MathUtils::Flatten(direction)) : direction;
}

std::optional<Vector3> HumanoidRotationSimBehavior::GetViewDirection(const Entity& entity) const {
  // Determines the modifier afresh, so the result is empty as soon as the character walks or
  // fights in melee, even before the next `UpdateDestination`.
  return GetModifier(entity) == Modifier::None ? GetLookDirection(entity) : std::nullopt;
}

void HumanoidRotationSimBehavior::AddState(StateHash& hash) const {
  BaseRotationSimBehavior::AddState(hash);
  // These values influence later facings, so two simulations that differ in them could drift
  // apart.
  hash.Add(faces_aiming_direction_, was_moving_, has_aimed_, was_reversed_);
}

}  // namespace Vantor
