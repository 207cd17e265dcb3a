/*
 * Gives a character a collider for each limb in its content, fits them to its posture and casts
 * rays against them. Initialize creates the limbs as children of the entity's simulation object.
 * AdjustCollidersForCrouch then works out the posture, and only if it has changed does
 * ApplyPosture give each limb a new pose. The limbs remember their pose, so heights and casts
 * follow the present posture. Detaching destroys the limbs and resets the posture.
 */
#include "combat/limbs/character_limb_sim_component.h"

#include "core/host/service.h"
#include "core/utils/math_utils.h"
#include "entities/characters/character_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/state_hash.h"

namespace Vantor {
namespace {

Ref<SolidCollider> AddLimbShape(SceneObject& object, LimbShape shape) {
  if (shape == LimbShape::Box) return object.Add<BoxCollider>();
  if (shape == LimbShape::Capsule) return object.Add<CapsuleCollider>();
  return object.Add<SphereCollider>();
}

/// Returns the first limb that isn't null and has a size; null if there is none.
const CharacterLimbCollider* FindSolid(std::initializer_list<const CharacterLimbCollider*> limbs) {
  for (const CharacterLimbCollider* limb : limbs) {
    // A limb can exist and still have no size, for example while a humanoid moves fast.
    if (limb && !MathUtils::IsZero(limb->GetColliderSize())) return limb;
  }
  return nullptr;
}

}  // namespace

CharacterLimbCollider::CharacterLimbCollider(const CharacterLimb& limb, Entity& character)
    : limb_(limb) {
  // The entity needs its location component and simulation object before the limbs are created.
  SceneObject& body = *character.Get<LocationSimComponent>()->GetSimObject();
  SceneObject& object = *body.AddChild(limb.Name);
  object.SetLayer(body.GetLayer());
  object.Add<EntityRef>(&character);
  collider_ = AddLimbShape(object, limb.Shape);
  // Must follow the creation of the collider; before it, SetPose would only store the pose.
  SetPose(limb.Default);
}

CharacterLimbCollider::~CharacterLimbCollider() {
  // Removes the child object that the constructor added, not just the collider on it.
  if (collider_) Destroy(collider_->GetObject());
}

void CharacterLimbCollider::SetPose(const LimbPose& pose) {
  // Stored even without a collider, so that the centre and size can still be read.
  pose_ = pose;
  if (!collider_) return;
  collider_->SetCenter(pose.Center);
  // For spheres and capsules, the X size is the diameter: 0.4 gives a radius of 0.2. Only boxes
  // use the Z size.
  const float radius = pose.Size.X * 0.5F;
  if (const auto box = As<BoxCollider>(collider_)) box->SetSize(pose.Size);
  if (const auto sphere = As<SphereCollider>(collider_)) sphere->SetRadius(radius);
  if (const auto capsule = As<CapsuleCollider>(collider_)) {
    capsule->SetRadius(radius);
    capsule->SetHeight(pose.Size.Y);
  }
}

void CharacterLimbCollider::SetColliderEnabled(bool is_enabled) {
  if (collider_) collider_->SetEnabled(is_enabled);
}

bool CharacterLimbCollider::IsSameCollider(const Ref<Collider>& other) const {
  return other && other.Get() == collider_.Get();
}

void CharacterLimbSimComponent::Initialize(const CharacterLimbs& limbs) {
  for (size_t i = 0; i < limbs.size(); i++) {
    // The position in the array is the limb's ID, which GetLimbCollider relies on. Limbs that the
    // content lacks leave an empty slot.
    if (limbs[i]) colliders_[i].emplace(*limbs[i], *GetAttachedEntity());
  }
}

bool CharacterLimbSimComponent::AdjustCollidersForCrouch(bool should_crouch) {
  const auto* movement = GetAttachedEntity()->Get<MovementSimComponent>();
  const auto* nodes = GetAttachedEntity()->Get<NodeMovementComponent>();
  const bool is_moving = movement && movement->IsMoving();
  // Empty if no direction is known; the posture then keeps the previous one.
  const std::optional<bool> is_facing_left = nodes ? nodes->CheckFacingDirection() : std::nullopt;
  const bool is_down = should_crouch && !is_moving;
  // On the server, the colliders crouch one step later, because remote players see the character
  // crouch late.
  is_going_down_ =
      is_down && !posture_.IsCrouching && !is_going_down_ && Service::GetSim().IsServer();
  // When a character crouches on the server, the first call sets `is_going_down_` and leaves
  // IsCrouching false. The next call finds the flag set, clears it and lets IsCrouching become
  // true. Standing up has no such delay.
  const Posture posture = {
      .IsCrouching = is_down && !is_going_down_,
      .IsFacingLeft = is_facing_left.value_or(posture_.IsFacingLeft),
      .IsMovingFast = is_moving && movement->GetTotalSpeed() >= FAST_MOVING_SPEED};
  // Colliders are only changed if necessary, because each change makes the next collision query
  // slower.
  if (posture == posture_) return false;
  // ApplyPosture reads the stored posture, so it must be replaced first.
  posture_ = posture;
  ApplyPosture();
  return true;
}

void CharacterLimbSimComponent::ApplyPosture() {
  const Entity& entity = *GetAttachedEntity();
  const auto* character = entity.Get<CharacterComponent>();
  const bool is_humanoid = character && character->CharacterType == CharacterType::Humanoid;
  const bool is_blur = is_humanoid && posture_.IsMovingFast;

  for (std::optional<CharacterLimbCollider>& collider : colliders_) {
    if (!collider) continue;
    const CharacterLimb& limb = collider->GetLimb();
    if (posture_.IsCrouching) {
      collider->SetPose(posture_.IsFacingLeft ? limb.CrouchLeft : limb.CrouchRight);
    } else if (is_blur && &*collider != GetBody()) {
      // Without a size, these limbs are passed over by Cast, so that only the body of a fast
      // humanoid can be hit.
      collider->SetPose({limb.Default.Center, {}});
    } else {
      collider->SetPose(limb.Default);
    }
  }
  if (is_humanoid) {
    // The width changes X and Z but not the height. A width of 1 restores the normal shape when
    // the character slows down.
    const float width = is_blur ? HUMANOID_SCALE_MOVING_FAST : 1;
    entity.Get<LocationSimComponent>()->GetSimObject()->SetLocalScale({width, 1, width});
  }
}

void CharacterLimbSimComponent::SetCollidersEnabled(bool is_enabled) {
  for (std::optional<CharacterLimbCollider>& collider : colliders_) {
    if (collider) collider->SetColliderEnabled(is_enabled);
  }
}

std::optional<RayHit> CharacterLimbSimComponent::Cast(const Vector3& origin,
                                                      const Vector3& direction) const {
  std::optional<RayHit> nearest;
  for (const std::optional<CharacterLimbCollider>& limb : colliders_) {
    // Limbs that ApplyPosture left without a size remain enabled, so the size needs its own check.
    if (!limb || !limb->IsColliderEnabled() || MathUtils::IsZero(limb->GetColliderSize())) continue;
    const auto impact = limb->GetCollider()->Cast(origin, direction);
    // At equal distances, the limb that comes first in the array is kept.
    if (!impact || (nearest && impact->Distance >= nearest->Distance)) continue;
    nearest = {origin + direction * impact->Distance, impact->Normal, impact->Distance,
               limb->GetCollider()};
  }
  return nearest;
}

const CharacterLimbCollider* CharacterLimbSimComponent::GetLimbCollider(LimbId id) const {
  const auto index = static_cast<size_t>(id);
  // Gives null both for an ID outside the array and for a limb the character doesn't have.
  return index < colliders_.size() && colliders_[index] ? &*colliders_[index] : nullptr;
}

const CharacterLimbCollider* CharacterLimbSimComponent::GetUpperCoreLimb() const {
  // While a humanoid moves fast, its head has no size, so this returns the body.
  return FindSolid({GetHead(), GetBody()});
}

const CharacterLimbCollider* CharacterLimbSimComponent::GetLowerCoreLimb() const {
  return FindSolid({GetBody(), GetHead()});
}

float CharacterLimbSimComponent::GetAimAssistHeight() const {
  // Returns the average height of a left and a right limb. A missing limb is ignored.
  const auto get_mean = [this](LimbId left, LimbId right, auto measure) -> std::optional<float> {
    const CharacterLimbCollider* a = GetLimbCollider(left);
    const CharacterLimbCollider* b = GetLimbCollider(right);
    if (!a && !b) return std::nullopt;
    // A missing limb is replaced by its partner, so the mean is the partner's own value. With both
    // present, 0.8 and 0.6 give 0.7.
    return (((a ? a : b)->*measure)().Y + ((b ? b : a)->*measure)().Y) / 2;
  };
  if (const auto* body = GetBody()) {
    // The top of the body: a centre at 1.0 and a height of 0.6 give 1.3. Without a body, the legs'
    // height is used, then the head's centre, then that of the arms, and finally 0.
    return body->GetColliderCenter().Y + body->GetColliderSize().Y / 2;
  }
  if (const auto legs =
          get_mean(LimbId::LeftLeg, LimbId::RightLeg, &CharacterLimbCollider::GetColliderSize)) {
    return *legs;
  }
  if (const auto* head = GetHead()) return head->GetColliderCenter().Y;
  return get_mean(LimbId::LeftArm, LimbId::RightArm, &CharacterLimbCollider::GetColliderCenter)
      .value_or(0);
}

void CharacterLimbSimComponent::AddState(StateHash& hash) const {
  hash.Add(posture_.IsCrouching, posture_.IsFacingLeft, posture_.IsMovingFast);
  // A missing limb adds false, so each slot contributes one value, whatever limbs the character
  // has.
  for (const auto& collider : colliders_) hash.Add(collider && collider->IsColliderEnabled());
  // Only the server sets this flag, for one step when a character crouches. In this step, the
  // hashes of server and clients are expected to differ.
  if (is_going_down_) hash.Add(is_going_down_);
}

void CharacterLimbSimComponent::OnDetached(Entity&) {
  // New limbs start in their default pose. With an old posture left here, the comparison in
  // AdjustCollidersForCrouch could wrongly skip the first change.
  posture_ = {};
  is_going_down_ = false;
  for (std::optional<CharacterLimbCollider>& collider : colliders_) collider.reset();
}

}  // namespace Vantor
