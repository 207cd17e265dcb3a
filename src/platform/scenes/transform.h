#pragma once

#include <memory>
#include <vector>

#include "platform/math/affine.h"
#include "platform/scenes/ref.h"

namespace Pellix::inline Platform {

class SceneObject;

/// The placement of a scene object, relative to its parent and in the world. Every scene object is
/// its own transform. Changes take effect at once, also for the children.
class Transform : public EngineObject {
 public:
  Ref<SceneObject> GetObject();

  const Vector3& GetPosition() const { return GetWorld().Origin; }
  void SetPosition(const Vector3& position);
  const Quaternion& GetRotation() const {
    GetWorld();
    return world_rotation_;
  }
  void SetRotation(const Quaternion& rotation);
  Vector3 GetEulerAngles() const { return GetRotation().ToEuler(); }
  void SetEulerAngles(const Vector3& angles) { SetRotation(Quaternion::FromEuler(angles)); }

  Vector3 GetForward() const { return GetRotation() * Vector3::Forward(); }
  Vector3 GetRight() const { return GetRotation() * Vector3::Right(); }
  Vector3 GetUp() const { return GetRotation() * Vector3::Up(); }
  /// A vector without length changes nothing.
  void SetForward(const Vector3& direction);
  void LookAt(const Vector3& point) { SetForward(point - GetPosition()); }

  const Vector3& GetLocalPosition() const { return position_; }
  void SetLocalPosition(const Vector3& position);
  const Quaternion& GetLocalRotation() const { return rotation_; }
  void SetLocalRotation(const Quaternion& rotation);
  Vector3 GetLocalEulerAngles() const { return rotation_.ToEuler(); }
  void SetLocalEulerAngles(const Vector3& angles) {
    SetLocalRotation(Quaternion::FromEuler(angles));
  }
  const Vector3& GetLocalScale() const { return scale_; }
  void SetLocalScale(const Vector3& scale);

  // These turn the object about its own axes, in degrees.
  void RotateLocal(const Vector3& angles) {
    SetLocalRotation(rotation_ * Quaternion::FromEuler(angles));
  }
  void RotateLocal(const Vector3& axis, float degrees) {
    SetLocalRotation(rotation_ * Quaternion::FromAxis(degrees, axis));
  }

  Vector3 ToWorld(const Vector3& local_point) const { return GetWorld() * local_point; }
  const Affine& GetWorld() const {
    if (is_stale_) RefreshWorld();
    return world_;
  }

 protected:
  Transform() = default;
  void CopyPlacement(const Transform& other);

  /// Keeps the world placement by adapting the local one to `parent` (null: none).
  void KeepWorldUnder(const Transform* parent);
  void MarkMoved() {
    if (!is_stale_) MarkTreeMoved();
  }

  SceneObject* parent_ = nullptr;
  std::vector<std::unique_ptr<SceneObject>> children_;
  /// Whether `OnObjectChanged` must be called.
  bool has_followers_ = false;

 private:
  void RefreshWorld() const;
  void MarkTreeMoved();

  // If a transform is stale, so are its descendants: a refresh begins with the ancestors.
  mutable bool is_stale_ = true;
  Vector3 position_;
  Quaternion rotation_;
  Vector3 scale_ = Vector3::One();
  mutable Quaternion world_rotation_;
  mutable Affine world_;
};

}  // namespace Pellix::inline Platform
