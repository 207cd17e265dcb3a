#pragma once

#include "entities/enable_disable_component.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// Where a character looks, which is also where it aims.
class LookSimComponent final
    : public EnableDisableComponent<LookSimComponent, EventId::AimEnabledOrDisabled> {
 public:
  /// How far ahead a new character looks.
  static constexpr float POI_INITIAL_DISTANCE = 100;

  /// Makes the character look straight ahead. `eye_offset` leads from the entity's position to its
  /// eye.
  void Init(const Vector3& entity_position, const Quaternion& entity_rotation,
            const Vector3& eye_offset);

  /// In world space.
  const Vector3& GetPointOfInterest() const { return point_of_interest_; }
  const Vector3& GetEyeOffset() const { return eye_offset_; }
  /// From the eye to the point of interest, of length 1. Updated when the point or the eye offset
  /// changes, but not when only the entity moves.
  const Vector3& GetLookDirection() const { return look_direction_; }

  // These functions return whether they have changed anything.

  bool ComputeLookAt(const Vector3& point);
  bool ComputeEyeOffset(const Vector3& eye_offset);

  // Commands, which are replicated to peers. Ignored while aiming is disabled.

  void CommandLookAt(const Vector3& point) { CommandLookUpdate(eye_offset_, point); }
  void CommandLookUpdate(const Vector3& eye_offset, const Vector3& point);
  /// The number of commands that had an effect.
  int GetVersion() const { return version_; }

  /// Executes a peer's command. The peer sees the other characters where they were a moment ago,
  /// which targeting must allow for.
  void FollowPeer(const Vector3& eye_offset, const Vector3& point) {
    is_peers_ = true;
    CommandLookUpdate(eye_offset, point);
  }
  bool IsPeers() const { return is_peers_; }

  /// Takes over the aim of the hero that this one replaces.
  void SyncWith(const LookSimComponent& other);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  void UpdateLookDirection();

  Vector3 point_of_interest_;
  Vector3 eye_offset_;
  /// Not computed lazily: the result would depend on when the view first asks for it.
  Vector3 look_direction_;
  int version_ = 0;
  bool is_peers_ = false;
};

}  // namespace Vantor
