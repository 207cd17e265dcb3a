/*
 * Creates the cameras that exist for the whole game and answers which of them are in use. Each
 * camera set up through `PlaceCamera` gets its name, depth, layer, matching layer mask and a place
 * of its own from the shared `Locator`. The enabled flags are the state that the getters go by, so
 * whoever switches cameras also changes their results.
 */
#include "camera_input/camera_manager.h"

#include "camera_input/camera_layer.h"
#include "core/logging/debug.h"

namespace Vantor {

// Members are built in the order of the header, where `Locator` comes first, so it is ready when
// these initializers ask it for locations.
CameraManager::CameraManager()
    : MainUICamera(PlaceCamera("UICamera", CameraDepth::UI, CameraLayer::UI), /*with_input=*/true,
                   UICamera::SCALE_DIMENSION_WIDTH),
      VfxUICamera(PlaceCamera("VFXUICamera", CameraDepth::UI_VFX, CameraLayer::UI_VFX),
                  /*with_input=*/false, UICamera::SCALE_DIMENSION_WIDTH),
      LoadUICamera(PlaceCamera("LoadUICamera", CameraDepth::UI, CameraLayer::UI),
                   /*with_input=*/false, UICamera::SCALE_DIMENSION_WIDTH),
      CinematicUICamera(PlaceCamera("CinematicUICamera", CameraDepth::UI, CameraLayer::UI),
                        /*with_input=*/false, UICamera::SCALE_DIMENSION_HEIGHT),
      WipeCamera(PlaceCamera("WipeCamera", CameraDepth::WIPE, CameraLayer::WIPE)) {
  VfxUICamera.SetFixedOrthographicSize(75);
  MainWorldCamera.SetEnabled(false);
  for (UICamera* camera : {&MainUICamera, &VfxUICamera, &CinematicUICamera}) {
    camera->SetEnabled(false);
  }
}

CameraSetup CameraManager::PlaceCamera(std::string_view name, int depth, int layer) {
  return {name, depth, layer, CameraLayer::ToMask(layer), Locator.AcquireLocation()};
}

UICamera& CameraManager::GetActiveUICamera() {
  // The first enabled camera wins, so the order matters. `VfxUICamera` is never returned, and with
  // none enabled the caller still gets `MainUICamera`.
  for (UICamera* camera : {&MainUICamera, &LoadUICamera, &CinematicUICamera}) {
    if (camera->IsEnabled()) return *camera;
  }
  return MainUICamera;
}

CameraSet CameraManager::GetFromBattleCameras() const {
  return MainWorldCamera.IsEnabled() ? GetToBattleCameras() : GetMenuCameras();
}

void CameraManager::StartCameraShake(float duration, float intensity, bool override_current) {
  // A shake that has run out still sits in `shake_`, so `IsRunning` decides whether it blocks a
  // new one.
  if (shake_ && shake_->IsRunning() && !override_current) {
    return Debug::LogWarning(
        "Camera effect already playing! To override, pass in 'true' for overrideCurrent");
  }
  // `emplace` first destroys the old shake, which puts the object back at its parent's position
  // before the new one takes it over.
  shake_.emplace(MainWorldCamera.GetInnerCamTransform(), duration, intensity);
}

}  // namespace Vantor
