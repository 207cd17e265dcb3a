/*
 * Stores placements relative to the parent and derives world placements from them on demand.
 * Setters for world values convert them to the parent's space and pass them to the local setters,
 * which mark the subtree as stale. The next `GetWorld` then refreshes the transform, ancestors
 * first.
 */
#include "platform/scenes/transform.h"

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

void Transform::CopyPlacement(const Transform& other) {
  position_ = other.position_;
  rotation_ = other.rotation_;
  scale_ = other.scale_;
  MarkMoved();
}

Ref<SceneObject> Transform::GetObject() { return static_cast<SceneObject*>(this); }

void Transform::SetPosition(const Vector3& position) {
  SetLocalPosition(parent_ ? parent_->GetWorld().UndoTurnAndScale(position - parent_->GetPosition())
                           : position);
}

void Transform::SetRotation(const Quaternion& rotation) {
  SetLocalRotation(parent_ ? parent_->GetRotation().Inverse() * rotation : rotation);
}

void Transform::SetForward(const Vector3& direction) {
  if (Length(direction) > ZERO_LENGTH) SetRotation(Quaternion::Look(direction));
}

void Transform::SetLocalPosition(const Vector3& position) {
  position_ = position;
  MarkMoved();
}
void Transform::SetLocalRotation(const Quaternion& rotation) {
  rotation_ = rotation.Normalized();
  MarkMoved();
}
void Transform::SetLocalScale(const Vector3& scale) {
  scale_ = scale;
  MarkMoved();
}

// Call this while `parent_` is still the old parent, since the world placement is read through it.
// All of it is read before the first local value changes.
void Transform::KeepWorldUnder(const Transform* parent) {
  const Affine world = GetWorld();
  const Quaternion world_rotation = GetRotation();
  const Affine space = parent ? parent->GetWorld() : Affine();
  position_ = space.UndoTurnAndScale(world.Origin - space.Origin);
  rotation_ = parent ? parent->GetRotation().Inverse() * world_rotation : world_rotation;
  // A skewed scale cannot be kept exactly; this keeps its part along the object's own axes.
  scale_ = {Dot(space.UndoTurnAndScale(world.AxisX), rotation_ * Vector3::Right()),
            Dot(space.UndoTurnAndScale(world.AxisY), rotation_ * Vector3::Up()),
            Dot(space.UndoTurnAndScale(world.AxisZ), rotation_ * Vector3::Forward())};
  MarkMoved();
}

void Transform::RefreshWorld() const {
  world_ = Affine::Place(position_, rotation_, scale_);
  world_rotation_ = rotation_;
  if (parent_) {
    // `GetWorld` refreshes a stale parent first, and so on up to the root.
    world_ = parent_->GetWorld() * world_;
    world_rotation_ = parent_->GetRotation() * rotation_;
  }
  is_stale_ = false;
}

// `MarkMoved` skips children that are already stale, as all below them are stale too. Followers
// therefore hear of the first change only, until a read refreshes the transform.
void Transform::MarkTreeMoved() {
  is_stale_ = true;
  for (const auto& child : children_) child->MarkMoved();
  if (has_followers_) static_cast<SceneObject*>(this)->TellFollowers();
}

}  // namespace Pellix::inline Platform
