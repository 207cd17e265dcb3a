/*
 * Fits a canvas to the screen or to the view of its camera, and answers which canvas is the root,
 * which camera shows it and how large its units are. Enabling the canvas, changing its mode or
 * camera, and changing its `CanvasScaler` all lead to `Fit`, which works out position, rotation,
 * scale and size anew from the current state. Only an enabled root canvas that isn't in world mode
 * and doesn't override sorting is placed; for others `Fit` just gives up the reservation in
 * `ReservedTrees`.
 */
#include "platform/ui/canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/rendering/camera.h"
#include "platform/rendering/reserved_trees.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvases.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

/// The distance of a canvas from a perspective camera, if the camera's planes allow it.
constexpr float kDistance = 100;

void Canvas::OnWake() {
  const Ref<SceneObject> object = GetObject();
  // `Fit` stores the size of the canvas in this component.
  if (!object->Get<RectTransform>()) object->Add<RectTransform>();
}

void Canvas::OnEnable() {
  Canvases::Add(*this);
  CanvasPart::OnEnable();
  Fit();
}

void Canvas::OnDisable() {
  // Has to happen here, because `Fit` returns early for a disabled canvas and would leave the
  // reservation in place.
  ReservedTrees::Release(*GetObject());
  Canvases::Remove(*this);
  CanvasPart::OnDisable();
}

void Canvas::OnCopied(const CopiedObjects& copies) { copies.Repoint(camera_); }

void Canvas::SetRenderMode(RenderMode mode) {
  mode_ = mode;
  Fit();
}

void Canvas::SetCamera(const Ref<Camera>& camera) {
  camera_ = camera;
  Fit();
}

void Canvas::SetOverridesSorting(bool overrides) {
  overrides_sorting_ = overrides;
  MarkChanged();
}

void Canvas::Shape(const Canvas& canvas, CanvasState& state) {
  // A canvas that overrides sorting is elsewhere for the canvases around it, but not for itself.
  state.IsElsewhere = &canvas != this && overrides_sorting_;
  const Ref<GraphicRaycaster> raycaster = GetObject()->Get<GraphicRaycaster>();
  state.HasRaycaster = raycaster && raycaster->IsEnabled();
}

// Climbs to the very top instead of stopping at the first hit, so the outermost enabled canvas
// wins. Disabled ones are passed over, and a canvas with none above it is its own root.
const Canvas& Canvas::GetRoot() const {
  const Canvas* root = this;
  for (Ref<SceneObject> above = GetObject()->GetParent(); above; above = above->GetParent()) {
    const Ref<Canvas> canvas = above->Get<Canvas>();
    if (canvas && canvas->IsEnabled()) root = canvas.Get();
  }
  return *root;
}

const Camera* Canvas::GetShownBy() const {
  if (IsOverlay()) return &Canvases::GetOverlayCamera();
  return camera_.Get();
}

Vector2 Canvas::GetScreenSize() const {
  const Camera* camera = IsOverlay() ? nullptr : camera_.Get();
  return {static_cast<float>(camera ? camera->GetPixelWidth() : Screen::GetWidth()),
          static_cast<float>(camera ? camera->GetPixelHeight() : Screen::GetHeight())};
}

// The scaler on the root counts for nested canvases too. In world mode, or without an enabled
// scaler, a unit is one pixel.
float Canvas::GetPixelsPerUnit() const {
  const Canvas& root = GetRoot();
  const Ref<CanvasScaler> scaler = root.GetObject()->Get<CanvasScaler>();
  const bool is_scaled = root.mode_ != RenderMode::World && scaler && scaler->IsEnabled();
  return is_scaled ? scaler->GetScale(root.GetScreenSize()) : 1;
}

void Canvas::Fit() {
  const Ref<SceneObject> object = GetObject();
  if (!object->IsActiveInHierarchy() || !IsEnabled()) return;
  const bool fills_screen = &GetRoot() == this && !overrides_sorting_ && mode_ != RenderMode::World;
  const bool is_before_camera = fills_screen && !IsOverlay();
  if (is_before_camera) {
    ReservedTrees::Reserve(*object, camera_);
  } else {
    // Comes before the return below, so that a canvas switched to world mode or moved under
    // another one drops its reservation.
    ReservedTrees::Release(*object);
  }
  if (!fills_screen) return;

  const Vector2 screen = GetScreenSize();
  // For an overlay one unit is one pixel, and the canvas is centred on the screen without
  // rotation.
  Vector3 position = {screen.X / 2, screen.Y / 2, 0};
  Quaternion rotation;
  float pixel_size = 1;
  if (is_before_camera) {
    if (!camera_) return;
    const Ref<SceneObject> eye = camera_->GetObject();
    // Limited to the far plane first and the near plane last, so the near plane wins. With a far
    // plane at 50 the canvas stands at 50 instead of 100.
    const float distance =
        camera_->IsOrthographic()
            ? 0
            : std::max(std::min(kDistance, camera_->GetFarPlane()), camera_->GetNearPlane());
    position = eye->GetPosition() + eye->GetForward() * distance;
    rotation = eye->GetRotation();
    // The height of the view at that distance divided by its pixels: a half height of 5 and 1000
    // pixels make 0.01 units per pixel.
    pixel_size =
        2 * camera_->GetHalfView(distance).Y / static_cast<float>(camera_->GetPixelHeight());
  }
  if (IsOverlay()) Canvases::GetOverlayCamera();
  const float scale = GetPixelsPerUnit();
  // A canvas that moves is rebuilt, so differences by rounding must not move it.
  if (Length(object->GetPosition() - position) > pixel_size * 0.001F) object->SetPosition(position);
  // A quaternion and its negative are the same rotation, hence `abs`; a product near 1 means there
  // is nothing to change.
  if (std::abs(Dot(object->GetRotation(), rotation)) < 0.9999999F) object->SetRotation(rotation);
  const Vector3 scales = Vector3::One() * (scale * pixel_size);
  if (!(object->GetLocalScale() == scales)) object->SetLocalScale(scales);
  const Ref<RectTransform> frame = object->Get<RectTransform>();
  // The size is divided by the scale that the transform multiplies back: 1920 pixels at a scale of
  // 2 are 960 units.
  const Vector2 size = {screen.X / scale, screen.Y / scale};
  if (frame) frame->SetSizeDelta(size);
}

void CanvasScaler::SetReferenceResolution(Vector2 resolution) {
  resolution_ = resolution;
  FitCanvas();
}

void CanvasScaler::SetMatch(float match) {
  match_ = std::clamp(match, 0.0F, 1.0F);
  FitCanvas();
}

void CanvasScaler::FitCanvas() {
  // A scaler may sit on an object without a canvas, and then there is nothing to fit.
  if (const Ref<Canvas> canvas = GetObject()->Get<Canvas>()) canvas->Fit();
}

float CanvasScaler::GetScale(Vector2 screen) const {
  // A resolution of 0 counts as a scale of 1.
  const float by_width = resolution_.X > 0 ? screen.X / resolution_.X : 1;
  const float by_height = resolution_.Y > 0 ? screen.Y / resolution_.Y : 1;
  // A match of 0 follows the width, 1 the height, and values between blend them: scales of 2 and 3
  // with a match of 0.5 give 2.5.
  return by_width + (by_height - by_width) * match_;
}

}  // namespace Pellix::inline Platform
