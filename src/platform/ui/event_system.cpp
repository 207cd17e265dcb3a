/*
 * Keeps the list of enabled event systems and finds the graphics under a pointer. RaycastAll picks
 * the canvases that can be touched, sorts them front to back and turns the pointer's pixel into a
 * ray from each canvas's camera. Meet brings that ray into an object's own plane, where its
 * rectangle can be tested without regard to turn or scale. GetPointOn takes the same path for one
 * object, and GetMiddleOnScreen goes the other way.
 */
#include "platform/ui/event_system.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvases.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

// In the order of enabling, so a system that is disabled and enabled again goes to the back.
static std::vector<EventSystem*> systems;

void EventSystem::OnEnable() { systems.push_back(this); }
void EventSystem::OnDisable() { std::erase(systems, this); }
Ref<EventSystem> EventSystem::GetCurrent() { return systems.empty() ? nullptr : systems.front(); }

Ref<SceneObject> EventSystem::GetSelectedObject() const {
  // An inactive object stays stored and is reported again once it is active.
  return selected_ && selected_->IsActiveInHierarchy() ? selected_ : nullptr;
}

void EventSystem::SetSelectedObject(const Ref<SceneObject>& object) {
  if (selected_ == object) return;
  // `selected_` changes before the callback runs, so OnDeselected already finds the new selection
  // in place.
  const Ref<SceneObject> last = std::exchange(selected_, object);
  if (const Ref<Selectable> left = last ? last->Get<Selectable>() : nullptr) left->OnDeselected();
}

namespace {

bool CanBeTouched(const Canvas& root) {
  const Camera* camera = root.GetShownBy();
  // An overlay needs no more than a camera to make rays with. For other canvases the camera must
  // also be enabled, active and drawing to the screen instead of a texture.
  if (!camera || root.IsOverlay()) return camera != nullptr;
  return camera->IsEnabled() && camera->GetObject()->IsActiveInHierarchy() &&
         !camera->GetTargetTexture().IsSet();
}

/// Whether `a` is sorted in front of `b`. If neither is, the order in the tree decides.
bool IsInFront(const Canvas* a, const Canvas* b) {
  // Compared from left to right, so an overlay at depth 0 beats a non-overlay at depth 5. The
  // camera is dereferenced, so canvases must pass CanBeTouched first.
  const auto get_place = [](const Canvas& canvas) {
    const Canvas& root = canvas.GetRoot();
    return std::tuple(root.IsOverlay(), root.GetShownBy()->GetDepth(), canvas.GetSortingLayerId(),
                      canvas.GetSortingOrder());
  };
  return get_place(*a) > get_place(*b);
}

/// Where a ray meets the plane z = 0 of `space`, in its units.
Vector2 Meet(const Affine& space, const Ray& ray) {
  // A ray from (0, 0, -10) along (1, 0, 2) in local units has distance 5 and meets the plane at
  // (5, 0). A negative distance also gives a point, one behind the ray's origin.
  const Vector3 origin = space.UndoTurnAndScale(ray.Origin - space.Origin);
  const Vector3 direction = space.UndoTurnAndScale(ray.Direction);
  // If the plane is seen from its edge, the point is infinite or NaN, which no rectangle contains.
  const float distance = -origin.Z / direction.Z;
  return {origin.X + direction.X * distance, origin.Y + direction.Y * distance};
}

}  // namespace

Vector2 GetPointOn(const SceneObject& object, const PointerData& pointer) {
  const Ref<Canvas> canvas = object.GetUpward<Canvas>();
  const Camera* camera = canvas ? canvas->GetRoot().GetShownBy() : nullptr;
  if (!camera) return {NAN, NAN};
  return Meet(object.GetWorld(),
              camera->ScreenPointToRay({pointer.Position.X, pointer.Position.Y, 0}));
}

Vector2 GetMiddleOnScreen(const SceneObject& object) {
  const Ref<Canvas> canvas = object.GetUpward<Canvas>();
  const Camera* camera = canvas ? canvas->GetRoot().GetShownBy() : nullptr;
  const Ref<RectTransform> frame = object.Get<RectTransform>();
  if (!camera || !frame) return {NAN, NAN};
  const Vector2 middle = frame->GetRect().GetPoint({0.5F, 0.5F});
  const Vector3 pixel =
      camera->WorldToScreenPoint(object.GetWorld() * Vector3{middle.X, middle.Y, 0});
  return {pixel.X, pixel.Y};
}

void EventSystem::RaycastAll(const PointerData& pointer,
                             std::vector<RaycastResult>& results) const {
  results.clear();
  static std::vector<Canvas*> canvases;
  canvases.clear();
  std::ranges::copy_if(Canvases::GetShowing(), std::back_inserter(canvases),
                       [](const Canvas* canvas) { return CanBeTouched(canvas->GetRoot()); });
  // The stable sort keeps the order of ties, so reversing first puts the later of two equal
  // canvases in front.
  std::ranges::reverse(canvases);
  std::ranges::stable_sort(canvases, IsInFront);
  for (Canvas* canvas : canvases) {
    const Camera& camera = *canvas->GetRoot().GetShownBy();
    const Ray ray = camera.ScreenPointToRay({pointer.Position.X, pointer.Position.Y, 0});
    const Vector2 on_canvas = Meet(canvas->GetObject()->GetWorld(), ray);
    const std::vector<CanvasEntry>& entries = canvas->GetContent().Collect(*canvas);
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
      if (!entry->IsHit || !entry->GetShown()) continue;
      const Graphic& graphic = *entry->Owner;
      // `Clip` is compared in the plane of the canvas, but the graphic's rectangle in the
      // graphic's own plane, hence two different points.
      if (!graphic.IsRaycastTarget() || !entry->Clip.Contains(on_canvas)) continue;
      const Ref<SceneObject> object = graphic.GetObject();
      const Vector2 point = Meet(object->GetWorld(), ray);
      if (!graphic.GetRect().Contains(point)) continue;
      // Meet accepts points behind the ray's origin. There, `way` runs against the ray and the dot
      // product is negative.
      const Vector3 way = object->GetWorld() * Vector3{point.X, point.Y, 0} - ray.Origin;
      const bool is_behind_camera =
          canvas->GetRoot().GetRenderMode() == RenderMode::World && Dot(way, ray.Direction) < 0;
      if (!is_behind_camera) results.push_back({object});
    }
  }
}

}  // namespace Pellix::inline Platform
