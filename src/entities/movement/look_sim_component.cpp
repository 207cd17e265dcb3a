#include "entities/movement/look_sim_component.h"

#include "core/logging/debug.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"

namespace Vantor {

void LookSimComponent::Init(const Vector3& entity_position, const Quaternion& entity_rotation,
                            const Vector3& eye_offset) {
  ComputeLookAt(entity_position + entity_rotation * Vector3::Forward() * POI_INITIAL_DISTANCE);
  ComputeEyeOffset(eye_offset);
}

bool LookSimComponent::ComputeLookAt(const Vector3& point) {
  if (point == point_of_interest_ || !IsFinite(point)) return false;
  point_of_interest_ = point;
  UpdateLookDirection();
  return true;
}

bool LookSimComponent::ComputeEyeOffset(const Vector3& eye_offset) {
  if (eye_offset == eye_offset_ || !IsFinite(eye_offset)) return false;
  eye_offset_ = eye_offset;
  UpdateLookDirection();
  return true;
}

void LookSimComponent::UpdateLookDirection() {
  const auto* location = GetAttachedEntity()->Get<LocationSimComponent>();
  if (!location) Debug::LogError("Look Direction being computed with invalid entity");
  const Vector3 eye = (location ? location->GetPosition() : Vector3()) + eye_offset_;
  look_direction_ = Normalized(point_of_interest_ - eye);
}

void LookSimComponent::CommandLookUpdate(const Vector3& eye_offset, const Vector3& point) {
  if (!IsEnabled()) return;
  const bool is_eye_changed = ComputeEyeOffset(eye_offset);
  if (ComputeLookAt(point) || is_eye_changed) version_++;
}

void LookSimComponent::SyncWith(const LookSimComponent& other) {
  point_of_interest_ = other.point_of_interest_;
  look_direction_ = other.look_direction_;
  is_peers_ = other.is_peers_;
}

void LookSimComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  point_of_interest_ = eye_offset_ = look_direction_ = {};
  version_ = 0;
  is_peers_ = false;
}

void LookSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(point_of_interest_, eye_offset_, look_direction_);
}

}  // namespace Vantor
