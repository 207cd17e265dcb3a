#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

class Entity;

struct CameraSetup {
  /// The name of the camera's object.
  std::string_view Name;
  int Depth = 0;
  int Layer = 0;
  uint32_t CullingMask = 0;
  Vector3 Position = {};
};

/// Wraps a camera of the scene for the game.
class EngineCamera : public EngineObject {
 public:
  /// Creates and owns a camera that draws over those of a lower depth.
  explicit EngineCamera(const CameraSetup& setup);
  /// Controls an existing camera without owning it.
  explicit EngineCamera(const Ref<Camera>& camera);
  EngineCamera(const EngineCamera&) = delete;
  EngineCamera& operator=(const EngineCamera&) = delete;
  ~EngineCamera() override;

  const Ref<Camera>& GetCam() const { return camera_; }
  /// The object to move: the camera's own, or after `PutInHarness` the parent of that object.
  const Ref<SceneObject>& GetCamTransform() const { return driven_; }

  bool IsEnabled() const { return camera_ && camera_->IsEnabled(); }
  void SetEnabled(bool enabled) {
    if (camera_) camera_->SetEnabled(enabled);
  }
  Vector3 GetPosition() const { return driven_->GetPosition(); }
  void SetPosition(const Vector3& position) { driven_->SetPosition(position); }
  void LookAt(const Vector3& point) { driven_->LookAt(point); }
  /// Makes the object a child of the camera, and moves it to the camera's layer.
  void AttachChild(const Ref<SceneObject>& child);

  Ray ScreenPointToRay(Vector2 pixel) const;
  /// The point at the pixel on the plane with the height `GroundOffset`, returned with the height
  /// 0. Empty if the camera doesn't see the plane there.
  std::optional<Vector3> GetGroundPosition(Vector2 pixel) const;
  float GroundOffset = 0;

 protected:
  /// Gives the camera a new parent object, which moves in its place from now on.
  void PutInHarness(std::string_view name);

 private:
  Ref<Camera> camera_;
  Ref<SceneObject> driven_;
  bool owns_object_;
};

/// A camera that looks at the battle.
class WorldCamera : public EngineCamera {
 public:
  using EngineCamera::EngineCamera;

  /// The entity of the nearest collider at the pixel, on the layers that the camera draws; or null.
  Entity* Raycast(Vector2 pixel) const;
};

/// Assigns positions above each other to cameras that must not see each other's objects.
class CameraLocator {
 public:
  explicit CameraLocator(float spacing) : spacing_(spacing) {}

  Vector3 AcquireLocation();
  /// Ignores locations that `AcquireLocation` hasn't returned.
  void ReleaseLocation(const Vector3& location);

 private:
  Vector3 GetLocation(size_t slot) const { return {0, spacing_ * static_cast<float>(slot + 1), 0}; }

  float spacing_;
  std::vector<bool> is_taken_;
};

}  // namespace Pellix
