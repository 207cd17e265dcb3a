#pragma once

#include <array>
#include <optional>

#include "combat/limbs/character_limbs.h"
#include "entities/entity.h"
#include "platform/shapes/colliders.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// A limb of one character, as the queries of its simulation find it. It hangs on the character's
/// object in the simulation, and knows nothing of how the model on the screen moves.
class CharacterLimbCollider {
 public:
  /// `limb` must outlive this.
  CharacterLimbCollider(const CharacterLimb& limb, Entity& character);
  CharacterLimbCollider(const CharacterLimbCollider&) = delete;
  CharacterLimbCollider& operator=(const CharacterLimbCollider&) = delete;
  ~CharacterLimbCollider();

  void SetPose(const LimbPose& pose);
  void SetColliderEnabled(bool is_enabled);

  const CharacterLimb& GetLimb() const { return limb_; }
  // In the present posture, and in the character's space.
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

/// The limbs at which a character is hit, in the posture that it has.
class CharacterLimbSimComponent final : public CustomComponent<CharacterLimbSimComponent> {
 public:
  /// From this speed on only a humanoid's body can be hit, which is wider in return.
  static constexpr float FAST_MOVING_SPEED = 2;
  static constexpr float HUMANOID_SCALE_MOVING_FAST = 1.5F;

  /// To be called once. The entity needs a location; `limbs` must be valid until the component is
  /// detached.
  void Initialize(const CharacterLimbs& limbs);

  /// Sets the posture by the entity's present movement; moving characters never crouch. On a server
  /// a ducking character is down a step later. Returns whether the posture has changed.
  bool AdjustCollidersForCrouch(bool should_crouch);
  void SetCollidersEnabled(bool is_enabled);

  /// Where a ray first enters a limb. The limbs are where the last query of the simulation has
  /// found them. `direction` has unit length.
  std::optional<RayHit> Cast(const Vector3& origin, const Vector3& direction) const;

  // Null for a limb that the figure lacks.
  const CharacterLimbCollider* GetLimbCollider(LimbId id) const;
  const CharacterLimbCollider* GetHead() const { return GetLimbCollider(LimbId::Head); }
  const CharacterLimbCollider* GetBody() const { return GetLimbCollider(LimbId::Body); }
  // Head or body, whichever has a size at the moment, the upper or the lower first; else null.
  const CharacterLimbCollider* GetUpperCoreLimb() const;
  const CharacterLimbCollider* GetLowerCoreLimb() const;

  /// About the shoulders, or what the figure has instead.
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
