/*
 * Does the scene work behind an element: it finds components on the object and its parents, and
 * converts between canvas units, screen pixels and scaled sizes. Conversions start from the
 * nearest canvas above that doesn't override the sorting, looked up anew on each call, so moving
 * the object to another parent needs no update here. The rect and animator, in contrast, are
 * looked up once in the constructor. Size setters first pass through `IsStretched`, which logs and
 * blocks the change.
 */
#include "ui/framework/engine/element_object.h"

#include <algorithm>
#include <cmath>

#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/entity_ref.h"
#include "platform/rendering/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"

namespace Pellix::inline UI::inline Elements {

namespace {

Vector2 GetScreenPixels() {
  return {static_cast<float>(Screen::GetWidth()), static_cast<float>(Screen::GetHeight())};
}

}  // namespace

ElementObject::ElementObject(const Ref<SceneObject>& object)
    : object_(object), rect_(object->Get<RectTransform>()), animator_(object->Get<Animator>()) {
  // Animations on screens keep their speed while the game is slowed or paused.
  if (animator_) animator_->SetUpdateMode(AnimatorUpdateMode::Unscaled);
}

Animator* ElementObject::GetAnimatorFor(std::string_view parameter) {
  // Checked before the parameter, so commands to an inactive object are dropped without a warning
  // and don't use up the one that is logged per name.
  if (!object_ || !object_->IsActiveInHierarchy()) return nullptr;
  if (animator_ && animator_->HasParameter(parameter)) return animator_.Get();
  if (std::ranges::count(unknown_parameters_, parameter) == 0) {
    unknown_parameters_.emplace_back(parameter);
    Debug::LogWarningFormat("The element {0} has no animator that knows \"{1}\"",
                            object_->GetName(), parameter);
  }
  return nullptr;
}

Entity* ElementObject::GetEntity() const {
  const Ref<EntityRef> link = object_ ? object_->Get<EntityRef>() : nullptr;
  return link ? link->GetEntity() : nullptr;
}

void ElementObject::SetEntity(Entity* entity) const {
  if (!object_) return;
  // The old link goes first, so the object doesn't collect several. A null entity therefore just
  // removes the link.
  Destroy(object_->Get<EntityRef>());
  if (entity) object_->Add<EntityRef>(entity);
}

float ElementObject::GetAlpha() const {
  const Ref<CanvasGroup> group = object_->Get<CanvasGroup>();
  return group ? group->GetAlpha() : 1;
}

void ElementObject::SetAlpha(float alpha) const {
  // Without a `CanvasGroup` the value is dropped, and `GetAlpha` keeps returning 1.
  if (const Ref<CanvasGroup> group = object_->Get<CanvasGroup>()) group->SetAlpha(alpha);
}

Ref<SceneObject> ElementObject::GetCanvasObject() const {
  // Starts at the parent, so a canvas on the element's own object doesn't count.
  for (Ref<SceneObject> above = object_->GetParent(); above; above = above->GetParent()) {
    const Ref<Canvas> canvas = above->Get<Canvas>();
    if (canvas && !canvas->GetOverridesSorting()) return above;
  }
  return nullptr;
}

Vector2 ElementObject::GetCanvasSize() const {
  const Ref<SceneObject> canvas = GetCanvasObject();
  const Ref<RectTransform> rect = canvas ? canvas->Get<RectTransform>() : nullptr;
  return rect ? Vector2{rect->GetRect().Width, rect->GetRect().Height} : Vector2();
}

Vector3 ElementObject::GetCanvasScale() const {
  const Ref<SceneObject> canvas = GetCanvasObject();
  // A scale of one makes pixels equal canvas units when there is no canvas, and keeps the pixel
  // setters from dividing by zero.
  return canvas ? canvas->GetLocalScale() : Vector3::One();
}

Vector3 ElementObject::GetScreenPosition() const {
  const Vector2 canvas = GetCanvasSize();
  // Guards the divisions below, as the canvas size is zero without a canvas.
  if (canvas.X == 0 || canvas.Y == 0) return {};
  const Vector2 screen = GetScreenPixels();
  const Vector3& local = object_->GetLocalPosition();
  // With a canvas 1000 wide on a screen of 2000 pixels, a local X of 100 gives 200. Z is passed
  // through unscaled.
  return {local.X * screen.X / canvas.X, local.Y * screen.Y / canvas.Y, local.Z};
}

void ElementObject::SetScreenPosition(const Vector3& position) const {
  const Vector2 canvas = GetCanvasSize();
  const Vector2 screen = GetScreenPixels();
  object_->SetLocalPosition(
      {position.X * canvas.X / screen.X, position.Y * canvas.Y / screen.Y, position.Z});
}

void ElementObject::ViewportToAnchoredPosition(Vector2 viewport_position) const {
  const Vector2 canvas = GetCanvasSize();
  // Subtracting 0.5 moves the origin from the corner to the middle: on a canvas 1000 wide, 0.75
  // gives 250 and 0 gives -500.
  rect_->SetAnchoredPosition(
      {(viewport_position.X - 0.5F) * canvas.X, (viewport_position.Y - 0.5F) * canvas.Y});
}

void ElementObject::Align(PivotPosition pivot) const {
  Vector2 point;
  // A value outside the enum keeps the default point.
  if (EnumTable<PivotPosition>::IsDefined(pivot)) {
    // Relies on the enum's order, three columns per row from the top. `MiddleRight` is 5, so
    // column 2 and row 1 give the point (1, 0.5); `TopLeft` is 0 and gives (0, 1).
    const int column = static_cast<int>(pivot) % 3;
    const int row = static_cast<int>(pivot) / 3;
    point = {static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};
  }
  rect_->SetPivot(point);
  rect_->SetAnchorMin(point);
  rect_->SetAnchorMax(point);
  // Comes last, so that the final position is measured with the new pivot and anchors.
  object_->SetLocalPosition({});
}

Vector2 ElementObject::GetSize() const {
  return rect_ ? Vector2{rect_->GetRect().Width, rect_->GetRect().Height} : Vector2();
}

bool ElementObject::IsStretched(bool horizontally, bool vertically,
                                std::string_view property) const {
  constexpr float kTolerance = 0.00005F;
  // Anchors that lie apart on an axis stretch the element there. The tolerance absorbs rounding,
  // and an axis that the caller doesn't set is ignored.
  const Vector2 span = rect_->GetAnchorMax() - rect_->GetAnchorMin();
  const bool is_stretched = (horizontally && std::abs(span.X) > kTolerance) ||
                            (vertically && std::abs(span.Y) > kTolerance);
  if (is_stretched) {
    Debug::LogErrorFormat("Setting {0} on a Stretched element is not supported.", property);
  }
  return is_stretched;
}

void ElementObject::SetSize(Vector2 size) const {
  if (!IsStretched(true, true, "Size")) rect_->SetSizeDelta(size);
}

Vector2 ElementObject::GetPixelSize() const {
  const Vector2 size = GetSize();
  const Vector3 scale = GetCanvasScale();
  return {size.X * scale.X, size.Y * scale.Y};
}

void ElementObject::SetPixelWidth(float width) const {
  if (IsStretched(true, false, "PixelWidth")) return;
  // Dividing undoes the canvas scale: at scale 2, a width of 200 pixels becomes 100 units. The
  // height is written back unchanged.
  rect_->SetSizeDelta({width / GetCanvasScale().X, rect_->GetSizeDelta().Y});
}

void ElementObject::SetPixelHeight(float height) const {
  if (IsStretched(false, true, "PixelHeight")) return;
  rect_->SetSizeDelta({rect_->GetSizeDelta().X, height / GetCanvasScale().Y});
}

Vector3 ElementObject::GetScaledSize() const {
  const Vector2 size = GetSize();
  const Vector3 scale = EngineUtils::CalculateAbsoluteScale(object_);
  // A mirrored element has a negative scale, but its size is still reported as positive.
  return {std::abs(scale.X * size.X), std::abs(scale.Y * size.Y), 0};
}

void ElementObject::SetScaledSize(const Vector3& size) const {
  const Vector3 now = GetScaledSize();
  const Vector3 scale = object_->GetLocalScale();
  // Scales by the ratio of wanted to current size: from 50 to 100 at scale 0.5 gives scale 1. An
  // axis that measures 0 now gets scale 0 instead of a division by zero, and the Z scale becomes
  // 1.
  object_->SetLocalScale(
      {now.X == 0 ? 0 : size.X * scale.X / now.X, now.Y == 0 ? 0 : size.Y * scale.Y / now.Y, 1});
}

}  // namespace Pellix::inline UI::inline Elements
