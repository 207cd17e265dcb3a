#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

class Entity;

/// What a camera draws, and when.
struct CameraSetup {
  /// Of its object.
  std::string_view Name;
  int Depth = 0;
  int Layer = 0;
  uint32_t CullingMask = 0;
  Vector3 Position = {};
};

/// A camera of the scene as the game handles it.
class EngineCamera : public EngineObject {
 public:
  /// Creates a camera that draws over the present picture, and destroys it with itself.
  explicit EngineCamera(const CameraSetup& setup);
  /// Controls a camera that it doesn't own, such as a cinematic's.
  explicit EngineCamera(const Ref<Camera>& camera);
  EngineCamera(const EngineCamera&) = delete;
  EngineCamera& operator=(const EngineCamera&) = delete;
  ~EngineCamera() override;

  const Ref<Camera>& GetCam() const { return camera_; }
  /// The object whose position and rotation the camera has.
  const Ref<SceneObject>& GetCamTransform() const { return driven_; }

  bool IsEnabled() const { return camera_ && camera_->IsEnabled(); }
  void SetEnabled(bool enabled) {
    if (camera_) camera_->SetEnabled(enabled);
  }
  Vector3 GetPosition() const { return driven_->GetPosition(); }
  void SetPosition(const Vector3& position) { driven_->SetPosition(position); }
  void LookAt(const Vector3& point) { driven_->LookAt(point); }
  /// Hangs the object on the camera, and onto its layer.
  void AttachChild(const Ref<SceneObject>& child);

  Ray ScreenPointToRay(Vector2 pixel) const;
  /// Where the pixel meets the plane at `GroundOffset`, with the height 0.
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

/// One that looks at the battle.
class WorldCamera : public EngineCamera {
 public:
  using EngineCamera::EngineCamera;

  /// The entity with the nearest collider at the pixel, on the layers that the camera draws; or
  /// null.
  Entity* Raycast(Vector2 pixel) const;
};

/// Hands out places above each other, to cameras that must not see each other's things.
class CameraLocator {
 public:
  explicit CameraLocator(float spacing) : spacing_(spacing) {}

  Vector3 AcquireLocation();
  /// Ignores what it has not handed out.
  void ReleaseLocation(const Vector3& location);

 private:
  Vector3 GetLocation(size_t slot) const { return {0, spacing_ * static_cast<float>(slot + 1), 0}; }

  float spacing_;
  std::vector<bool> is_taken_;
};

}  // namespace Pellix
