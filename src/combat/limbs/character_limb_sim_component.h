#pragma once

#include <array>
#include <optional>

#include "combat/limbs/character_limbs.h"
#include "entities/entity.h"
#include "platform/shapes/colliders.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// The collider of a character's limb in the simulation. It doesn't follow the animations of the
/// visible model.
class CharacterLimbCollider {
 public:
  /// `limb` must outlive this object.
  CharacterLimbCollider(const CharacterLimb& limb, Entity& character);
  CharacterLimbCollider(const CharacterLimbCollider&) = delete;
  CharacterLimbCollider& operator=(const CharacterLimbCollider&) = delete;
  ~CharacterLimbCollider();

  void SetPose(const LimbPose& pose);
  void SetColliderEnabled(bool is_enabled);

  const CharacterLimb& GetLimb() const { return limb_; }
  // The limb's centre and size in the character's present posture, relative to the character.
  const Vector3& GetColliderCenter() const { return pose_.Center; }
  const Vector3& GetColliderSize() const { return pose_.Size; }
  bool IsColliderEnabled() const { return collider_ && collider_->IsEnabled(); }
  bool IsSameCollider(const Ref<Collider>& other) const;
  const Ref<SolidCollider>& GetCollider() const { return collider_; }

 private:
  const CharacterLimb& limb_;
  LimbPose pose_;
  Ref<SolidCollider> collider_;
};

/// The limbs of a character. Their colliders receive hits, and depend on the character's posture.
class CharacterLimbSimComponent final : public CustomComponent<CharacterLimbSimComponent> {
 public:
  /// From this speed on, in units per second, a humanoid can only be hit at its body. The body's
  /// collider is then wider.
  static constexpr float FAST_MOVING_SPEED = 2;
  static constexpr float HUMANOID_SCALE_MOVING_FAST = 1.5F;

  /// Call this once. The entity must have a location; `limbs` must be valid until the component is
  /// detached.
  void Initialize(const CharacterLimbs& limbs);

  /// Updates the posture and the colliders, and returns whether the posture has changed. The
  /// colliders of moving characters never crouch.
  bool AdjustCollidersForCrouch(bool should_crouch);
  void SetCollidersEnabled(bool is_enabled);

  /// The first hit of a ray on a limb. The colliders may be outdated, because this function doesn't
  /// update them. `direction` must have length 1.
  std::optional<RayHit> Cast(const Vector3& origin, const Vector3& direction) const;

  // These functions return null if the character has no such limb.
  const CharacterLimbCollider* GetLimbCollider(LimbId id) const;
  const CharacterLimbCollider* GetHead() const { return GetLimbCollider(LimbId::Head); }
  const CharacterLimbCollider* GetBody() const { return GetLimbCollider(LimbId::Body); }
  // The upper limb is the head, and the lower limb is the body. If the character has only one of
  // them, both functions return that limb. Null if the character has neither. Limbs without a size
  // are ignored.
  const CharacterLimbCollider* GetUpperCoreLimb() const;
  const CharacterLimbCollider* GetLowerCoreLimb() const;

  /// The height for the aim assist: the top of the body. For a character without a body, the height
  /// depends on the other limbs.
  float GetAimAssistHeight() const;

 private:
  struct Posture {
    bool IsCrouching = false;
    bool IsFacingLeft = false;
    bool IsMovingFast = false;

    friend bool operator==(Posture, Posture) = default;
  };

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  void ApplyPosture();

  Posture posture_;
  bool is_going_down_ = false;
  std::array<std::optional<CharacterLimbCollider>, static_cast<size_t>(LimbId::Count)> colliders_;
};

}  // namespace Vantor
