/*
 * Keeps a body's ground position and height offset, and passes their sum on to a scene object. The
 * simulation component moves an object that it creates and destroys itself, the view component the
 * entity's primary model. Their setters go through `Place` and touch the object only if it accepts
 * the values.
 */
#include "entities/movement/location.h"

#include <cmath>

#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/entity.h"
#include "entities/state_hash.h"

namespace Vantor {

bool Location::Place(const Vector3& ground_position, float height_offset) {
  const Vector3 position = ground_position + Vector3::Up() * height_offset;
  // Checked before any field changes, so a refused move leaves the former position and offset
  // intact and consistent.
  if (!IsFinite(position)) {
    Debug::LogErrorFormat("A body cannot be moved to ({0}, {1}, {2})", position.X, position.Y,
                          position.Z);
    return false;
  }
  ground_position_ = ground_position;
  height_offset_ = height_offset;
  position_ = position;
  return true;
}

void LocationSimComponent::MoveTo(const Vector3& ground_position) {
  if (Place(ground_position, GetHeightOffset())) sim_object_->SetPosition(GetPosition());
}

void LocationSimComponent::SetHeightOffset(float height_offset) {
  if (Place(GetGroundPosition(), height_offset)) sim_object_->SetPosition(GetPosition());
}

void LocationSimComponent::OnAttached(Entity&) {
  // Made anew for each attachment, so a pooled component doesn't carry over its former owner's
  // object.
  sim_object_ = SceneObject::Create(SIM_OBJECT_NAME);
}

void LocationSimComponent::OnDetached(Entity&) {
  Destroy(sim_object_);
  Reset();
}

void LocationViewComponent::MoveTo(const Vector3& ground_position) {
  if (Place(ground_position, GetHeightOffset())) UpdateViewPosition();
}

void LocationViewComponent::SetHeightOffset(float height_offset) {
  if (Place(GetGroundPosition(), height_offset)) UpdateViewPosition();
}

void LocationViewComponent::UpdateViewPosition() {
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(*GetAttachedEntity());
  // Without a model the new position is still kept in the component.
  if (model) model->SetPosition(GetPosition());
}

void LocationSimComponent::AddState(StateHash& hash) const {
  // The object's own position and rotation are included because others can change them directly,
  // as `ColliderSimLoader::LoadCollider` does with the rotation.
  hash.Add(GetGroundPosition(), GetHeightOffset(), sim_object_->GetPosition(),
           sim_object_->GetRotation());
}

}  // namespace Vantor
