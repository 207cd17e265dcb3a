#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// A crate that opens in front of the world's camera, and a rig that moves the crate. Both have
/// animators with the triggers "Open" and "Close".
class CrateScene {
 public:
  /// `rig`: a uid of the sheet `UiVfx`.
  explicit CrateScene(std::string_view rig) : rig_uid_(rig) {}
  CrateScene(const CrateScene&) = delete;
  CrateScene& operator=(const CrateScene&) = delete;
  ~CrateScene() { CleanUpCrateVfx(); }

  /// Opens the crate as soon as it has loaded. `crate`: the name of its asset.
  void AddCrateVfxElement(std::string_view crate);
  /// Whether the crate or its rig is still loading; false also if that has failed.
  bool IsLoading() const { return rig_.IsLoading() || crate_.IsLoading(); }
  bool IsSeen() const { return rig_.Object && crate_.Object; }
  /// Closes the crate, so that the next one can open.
  void ResetCrateVfx() const;
  /// Removes the crate and its rig, and releases the camera.
  void CleanUpCrateVfx();

 private:
  struct Part {
    AssetHandle Asset;
    Ref<SceneObject> Object;

    bool IsLoading() const { return Asset && !Object; }
  };
  struct CameraState {
    Vector3 Eye;
    Vector3 PointOfInterest;
    float FieldOfView;
  };

  static constexpr float MAIN_WORLD_CAMERA_CRATE_OPENING_FOV = 55;

  void OnRigLoaded(const Ref<SceneObject>& blueprint);
  void OnCrateLoaded(const Ref<SceneObject>& blueprint);
  void TakeCamera();
  void Trigger(std::string_view name) const;

  const std::string rig_uid_;
  Part rig_;
  Part crate_;
  std::string crate_name_;
  std::optional<CameraState> camera_before_;
};

}  // namespace Vantor
