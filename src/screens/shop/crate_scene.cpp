#include "screens/shop/crate_scene.h"

#include <utility>

#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "game/game_service.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas.h"
#include "presentation/vfx_manager.h"

namespace Vantor {

static constexpr Vector3 kEye = {0, 0, -5};

static MainCamera& GetWorldCamera() { return GameService::Get().CameraManager->MainWorldCamera; }

void CrateScene::AddCrateVfxElement(std::string_view crate) {
  if (crate != crate_name_ || !crate_.Object) {
    Platform::Destroy(crate_.Object);
    crate_ = {};
    crate_name_ = crate;
  }
  if (!rig_.Object) {
    const std::string_view asset =
        Service::GetContentDatabase().GetString(rig_uid_, UiVfxColumnId::AssetName, "");
    rig_.Asset = Service::GetAssets().Load(
        asset, [this](const Ref<EngineObject>& loaded) { OnRigLoaded(As<SceneObject>(loaded)); });
  } else if (!crate_.Object) {
    crate_.Asset = Service::GetAssets().Load(crate_name_, [this](const Ref<EngineObject>& loaded) {
      OnCrateLoaded(As<SceneObject>(loaded));
    });
  } else {
    Trigger("Open");
  }
}

void CrateScene::OnRigLoaded(const Ref<SceneObject>& blueprint) {
  if (!blueprint) {
    Debug::LogErrorFormat("The stage for crates could not be loaded: {0}", rig_uid_);
    rig_ = {};
    return;
  }
  TakeCamera();
  rig_.Object = EngineUtils::InstantiateSceneObject(blueprint);
  GetWorldCamera().AlignChild(rig_.Object, /*should_parent_to_camera=*/true);
  VFXManager::ApplyQualitySettings(rig_.Object);
  // Without a camera the canvas would cover the rewards.
  const Ref<SceneObject> words = rig_.Object->FindChild("Canvas");
  if (const Ref<Canvas> canvas = words ? words->Get<Canvas>() : nullptr) {
    canvas->SetCamera(GetWorldCamera().GetCam());
  }
  AddCrateVfxElement(std::exchange(crate_name_, {}));
}

void CrateScene::OnCrateLoaded(const Ref<SceneObject>& blueprint) {
  const Ref<SceneObject> place = rig_.Object->FindChild(
      "CrateAttachPointRoot/CrateAttachPointAnimScale/CrateAttachPointAnimTransRot/"
      "CrateAttachPoint");
  if (!blueprint || !place) {
    Debug::LogErrorFormat("The crate {0} could not be loaded, or has no place", crate_name_);
    crate_ = {};
    return;
  }
  crate_.Object = EngineUtils::InstantiateSceneObject(blueprint, place);
  VFXManager::ApplyQualitySettings(crate_.Object);
  EngineUtils::SetLayerRecursively(crate_.Object, place->GetLayer());
  AddCrateVfxElement(std::string(crate_name_));
}

void CrateScene::ResetCrateVfx() const { Trigger("Close"); }

void CrateScene::CleanUpCrateVfx() {
  for (Part* part : {&crate_, &rig_}) {
    Platform::Destroy(part->Object);
    *part = {};
  }
  crate_name_.clear();
  if (!camera_before_) return;
  MainCamera& camera = GetWorldCamera();
  camera.SetEnabled(false);
  camera.PositionCameraEye(camera_before_->Eye);
  camera.PositionPointOfInterest(camera_before_->PointOfInterest);
  camera.PositionFieldOfView(camera_before_->FieldOfView);
  camera_before_.reset();
}

void CrateScene::TakeCamera() {
  MainCamera& camera = GetWorldCamera();
  if (!camera_before_) {
    camera_before_ = {camera.GetCurrentCameraEyePosition(),
                      camera.GetCurrentPointOfInterestPosition(),
                      camera.GetCurrentFieldOfViewPosition()};
  }
  camera.PositionCameraEye(kEye);
  camera.PositionPointOfInterest(kEye + Vector3::Forward());
  camera.PositionFieldOfView(MAIN_WORLD_CAMERA_CRATE_OPENING_FOV);
  camera.SetEnabled(true);
}

void CrateScene::Trigger(std::string_view name) const {
  for (const Part* part : {&rig_, &crate_}) {
    const Ref<Animator> animator = part->Object ? part->Object->Get<Animator>() : nullptr;
    if (animator) animator->SetTrigger(name);
  }
}

}  // namespace Vantor
