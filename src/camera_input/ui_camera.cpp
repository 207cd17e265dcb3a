/*
 * Builds an orthographic camera with a canvas as its child, keeps both fitted to the screen size,
 * and answers which entity's interface lies under a pixel. Two size watchers share the work: the
 * one from the constructor resizes the camera, and the one from `SetupCanvas` updates the scaler.
 * Input is optional; without it there is no event system and `Raycast` finds nothing.
 */
#include "camera_input/ui_camera.h"

#include <algorithm>

#include "core/utils/engine_utils.h"
#include "core/utils/size_watcher.h"
#include "entities/entity_ref.h"
#include "platform/math/numbers.h"
#include "platform/rendering/screen.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/rect_transform.h"

namespace Pellix {
namespace {

constexpr float kPlainDpi = 160;
/// Layouts are designed for canvases of at least this height.
constexpr float kLeastCanvasHeight = 648;

Vector2 MeasureScreen() {
  return {static_cast<float>(Screen::GetWidth()), static_cast<float>(Screen::GetHeight())};
}

/// Larger on screens at least twice as wide as high, where the canvas would be too low.
Vector2 GetReferenceResolution() {
  const int width = Screen::GetWidth();
  const int height = Screen::GetHeight();
  // Integer division, so this is true for any ratio below 2. A screen of 2400 by 1000 goes on:
  // half its width is raised to 1440, but 648 * 2.4 = 1555.2 is larger and wins, and half its
  // height is raised to 720.
  if (width / height < 2) return {UICamera::UI_CANVAS_WIDTH, UICamera::UI_CANVAS_HEIGHT};
  const Vector2 screen = MeasureScreen();
  return {std::max(static_cast<float>(std::max(width / 2, 1440)),
                   kLeastCanvasHeight * screen.X / screen.Y),
          static_cast<float>(std::max(height / 2, 720))};
}

}  // namespace

UICamera::UICamera(const CameraSetup& setup, bool with_input, float scale_dimension)
    : EngineCamera(setup), canvas_(GetCamTransform()->AddChild("Canvas")) {
  GetCam()->SetOrthographic(true);
  // A near plane behind the camera is possible in an orthographic view, and shows elements on both
  // sides of the camera's own plane.
  GetCam()->SetNearPlane(-GetCam()->GetFarPlane());
  OnResolutionChanged();
  canvas_->SetLayer(setup.Layer);
  SetupCanvas(canvas_, RenderMode::ScreenCamera, GetCam(), scale_dimension);
  canvas_->Add<SizeWatcher>(MeasureScreen, [this] { OnResolutionChanged(); });
  if (!with_input) return;

  event_system_ = GetCamTransform()->Add<EventSystem>();
  GetCamTransform()->Add<PointerInputModule>();
  // Fingers cover more pixels on dense screens: at 320 dpi a threshold of 10 becomes 20. Below 160
  // dpi it is not reduced.
  const auto threshold = static_cast<float>(event_system_->GetDragThreshold());
  event_system_->SetDragThreshold(
      Numbers::ToInt32(threshold * std::max(1.0F, Screen::GetDpi() / kPlainDpi)));
}

void UICamera::SetupCanvas(const Ref<SceneObject>& object, RenderMode mode,
                           const Ref<Camera>& camera, float scale_dimension) {
  const Ref<Canvas> canvas = object->Add<Canvas>();
  canvas->SetRenderMode(mode);
  if (camera) canvas->SetCamera(camera);
  const Ref<CanvasScaler> scaler = object->Add<CanvasScaler>();
  scaler->SetMatch(scale_dimension);
  scaler->SetReferenceResolution(GetReferenceResolution());
  object->Add<GraphicRaycaster>();
  // Canvases in the world keep their first reference resolution; the others follow the screen.
  if (mode == RenderMode::World) return;
  object->Add<SizeWatcher>(MeasureScreen,
                           [scaler] { scaler->SetReferenceResolution(GetReferenceResolution()); });
}

void UICamera::AlignChildWithCanvas(const Ref<SceneObject>& child, int layer) {
  EngineUtils::SetLayerRecursively(child, layer);
  child->SetLocalPosition({});
  child->SetLocalScale(Vector3::One());
  if (const Ref<RectTransform> rect = child->Get<RectTransform>()) rect->SetAnchoredPosition3D({});
}

void UICamera::AlignChild(const Ref<SceneObject>& child) {
  AlignChildWithCanvas(child, GetCamTransform()->GetLayer());
}

void UICamera::OnResolutionChanged() {
  // Half the screen height makes one unit equal one pixel: 540 for a height of 1080. A fixed size
  // above 0 takes precedence, and setting it to 0 returns to the screen's height.
  GetCam()->SetOrthographicSize(fixed_orthographic_size_ > 0
                                    ? fixed_orthographic_size_
                                    : static_cast<float>(Screen::GetHeight()) / 2);
}

void UICamera::SetFixedOrthographicSize(float size) {
  fixed_orthographic_size_ = size;
  OnResolutionChanged();
}

void UICamera::SetInteractable(bool interactable) {
  if (!canvas_) return;
  Ref<CanvasGroup> group = canvas_->Get<CanvasGroup>();
  if (!group) group = canvas_->Add<CanvasGroup>();
  group->SetInteractable(interactable);
  // Without this, a disabled interface would still catch touches meant for what lies behind it.
  group->SetBlocksRaycasts(interactable);
}

void UICamera::ToggleRaycaster(bool should_enable) {
  if (!canvas_) return;
  std::vector<Ref<GraphicRaycaster>> raycasters;
  canvas_->FindAll(raycasters);
  for (const Ref<GraphicRaycaster>& raycaster : raycasters) {
    const Ref<CanvasGroup> group = raycaster->GetObject()->Get<CanvasGroup>();
    // Raycasters on fully transparent groups are left as they are, whether the call enables or
    // disables, so hidden panels do not start to catch input.
    if (!group || group->GetAlpha() > 0) raycaster->SetEnabled(should_enable);
  }
}

// Tells three cases apart: no value if nothing was hit or there is no input, null if the front
// element has no `EntityRef`, and otherwise its entity. Elements behind the front one are not
// considered.
std::optional<Entity*> UICamera::Raycast(Vector2 pixel) {
  if (!event_system_) return std::nullopt;
  event_system_->RaycastAll({.Position = pixel}, raycast_results_);
  if (raycast_results_.empty()) return std::nullopt;
  const Ref<EntityRef> owner = raycast_results_.front().Object->Get<EntityRef>();
  return owner ? owner->GetEntity() : nullptr;
}

}  // namespace Pellix
