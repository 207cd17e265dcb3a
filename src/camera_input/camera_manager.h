#pragma once

#include <optional>

#include "camera_input/camera_shake_effect.h"
#include "camera_input/canvas_managers.h"
#include "camera_input/main_camera.h"
#include "camera_input/ui_camera.h"
#include "camera_input/wipe_camera.h"

namespace Vantor {

/// The cameras that always exist, also on a server. At first only the loading screens' camera is
/// enabled.
class CameraManager {
 public:
  static constexpr float GEOMETRY_FIELDOFVIEW = 60;

  CameraManager();

  UICamera& GetActiveUICamera();

  // Sets of cameras for wipes.
  CameraSet GetToBattleCameras() const { return {MainWorldCamera.GetCam(), MainUICamera.GetCam()}; }
  /// The battle's cameras, or the menus' while `MainWorldCamera` is disabled, as behind the
  /// results.
  CameraSet GetFromBattleCameras() const;
  CameraSet GetMenuCameras() const { return {MainUICamera.GetCam(), VfxUICamera.GetCam()}; }
  CameraSet GetLoadCameras() const { return {LoadUICamera.GetCam()}; }

  /// Shakes the main camera. While another shake is running, this only logs a warning unless
  /// `override_current` is true.
  void StartCameraShake(float duration, float intensity, bool override_current);
  void StopCameraEffect() { shake_.reset(); }

  CameraLocator Locator{100};
  MainCamera MainWorldCamera;
  UICamera MainUICamera;
  UICamera VfxUICamera;
  UICamera LoadUICamera;
  UICamera CinematicUICamera;
  Pellix::WipeCamera WipeCamera;
  Vantor::WorldSpaceUIManager WorldSpaceUIManager;
  Vantor::OverlayUIManager OverlayUIManager;

 private:
  CameraSetup PlaceCamera(std::string_view name, int depth, int layer);

  std::optional<CameraShakeEffect> shake_;
};

}  // namespace Vantor
