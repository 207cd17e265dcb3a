/*
 * Sets up two canvases that need no camera, one placed in the world and one drawn over the screen,
 * and fits elements into them. A child gets the layer of its canvas.
 */
#include "camera_input/canvas_managers.h"

#include "camera_input/camera_layer.h"
#include "camera_input/ui_camera.h"

namespace Vantor {

WorldSpaceUIManager::WorldSpaceUIManager() : canvas_(SceneObject::Create("WorldUICanvas")) {
  canvas_->SetLayer(CameraLayer::WORLD);
  UICamera::SetupCanvas(canvas_, RenderMode::World, nullptr, UICamera::SCALE_DIMENSION_WIDTH);
  canvas_->Get<CanvasScaler>()->SetReferenceResolution({1024, 768});
}

void WorldSpaceUIManager::AddChild(const Ref<SceneObject>& element) {
  element->SetParent(canvas_, Keep::Local);
  UICamera::AlignChildWithCanvas(element, CameraLayer::WORLD);
  // An element 250 units wide thus spans 2.5 units of the world, if nothing above it is scaled.
  element->SetLocalScale(Vector3::One() * 0.01F);
}

OverlayUIManager::OverlayUIManager() : canvas_(SceneObject::Create("OverlayUICanvas")) {
  canvas_->SetLayer(CameraLayer::UI);
  UICamera::SetupCanvas(canvas_, RenderMode::ScreenOverlay, nullptr,
                        UICamera::SCALE_DIMENSION_WIDTH);
}

void OverlayUIManager::AlignChild(const Ref<SceneObject>& element) {
  UICamera::AlignChildWithCanvas(element, CameraLayer::UI);
}

}  // namespace Vantor
