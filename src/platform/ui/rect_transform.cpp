#include "platform/ui/rect_transform.h"

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

Rect RectTransform::GetParentRect() const {
  const Ref<SceneObject> parent = GetObject()->GetParent();
  const Ref<RectTransform> frame = parent ? parent->Get<RectTransform>() : nullptr;
  return frame ? frame->GetRect() : Rect();
}

Vector2 RectTransform::GetAnchorPoint(const Rect& parent) const {
  const Vector2 low = parent.GetPoint(anchor_min_);
  const Vector2 high = parent.GetPoint(anchor_max_);
  return Rect{low.X, low.Y, high.X - low.X, high.Y - low.Y}.GetPoint(pivot_);
}

void RectTransform::OnParentChanged(Keep keep) noexcept {
  // An object that keeps its world placement gets a new anchored position.
  if (keep == Keep::World) anchor_point_ = GetAnchorPoint(GetParentRect());
  Follow();
}

void RectTransform::Follow() {
  const Rect parent = GetParentRect();
  const Vector2 point = GetAnchorPoint(parent);
  const Vector2 size = {parent.Width * (anchor_max_.X - anchor_min_.X) + size_delta_.X,
                        parent.Height * (anchor_max_.Y - anchor_min_.Y) + size_delta_.Y};
  const Rect rect = {-size.X * pivot_.X, -size.Y * pivot_.Y, size.X, size.Y};
  const bool is_same = rect == rect_;
  if (is_same && point.X == anchor_point_.X && point.Y == anchor_point_.Y) return;
  const Vector2 shift = point - anchor_point_;
  rect_ = rect;
  anchor_point_ = point;
  const Ref<SceneObject> object = GetObject();
  // Also notifies the components that show the rectangle.
  object->SetLocalPosition(object->GetLocalPosition() + Vector3{shift.X, shift.Y, 0});
  if (is_same) return;
  for (int i = 0; i < object->GetChildCount(); i++) {
    if (const Ref<RectTransform> child = object->GetChild(i)->Get<RectTransform>()) child->Follow();
  }
}

void RectTransform::Change(Vector2& field, Vector2 value) {
  // Before it wakes, an object may not know its parent's rectangle, so `Follow` must run anyway.
  if (field == value && GetObject()->IsActiveInHierarchy()) return;
  field = value;
  Follow();
}

void RectTransform::SetAnchorMin(Vector2 anchor) { Change(anchor_min_, anchor); }
void RectTransform::SetAnchorMax(Vector2 anchor) { Change(anchor_max_, anchor); }
void RectTransform::SetPivot(Vector2 pivot) { Change(pivot_, pivot); }
void RectTransform::SetSizeDelta(Vector2 delta) { Change(size_delta_, delta); }

void RectTransform::SetSize(Vector2 size) {
  const Rect parent = GetParentRect();
  const Vector2 span = anchor_max_ - anchor_min_;
  SetSizeDelta({size.X - parent.Width * span.X, size.Y - parent.Height * span.Y});
}

Vector3 RectTransform::GetAnchoredPosition3D() const {
  return GetObject()->GetLocalPosition() - Vector3{anchor_point_.X, anchor_point_.Y, 0};
}
void RectTransform::SetAnchoredPosition3D(const Vector3& position) {
  const Vector3 local = position + Vector3{anchor_point_.X, anchor_point_.Y, 0};
  if (GetObject()->GetLocalPosition() != local) GetObject()->SetLocalPosition(local);
}

Vector2 RectTransform::GetAnchoredPosition() const {
  const Vector3 position = GetAnchoredPosition3D();
  return {position.X, position.Y};
}
void RectTransform::SetAnchoredPosition(Vector2 position) {
  SetAnchoredPosition3D({position.X, position.Y, GetObject()->GetLocalPosition().Z});
}

static Vector2 Multiply(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }

Vector2 RectTransform::GetOffsetMin() const {
  return GetAnchoredPosition() - Multiply(size_delta_, pivot_);
}
Vector2 RectTransform::GetOffsetMax() const { return GetOffsetMin() + size_delta_; }

void RectTransform::SetOffsetMin(Vector2 offset) {
  const Vector2 position = GetAnchoredPosition();
  const Vector2 change = offset - GetOffsetMin();
  SetSizeDelta(size_delta_ - change);
  SetAnchoredPosition(position + Multiply(change, Vector2{1, 1} - pivot_));
}

void RectTransform::SetOffsetMax(Vector2 offset) {
  const Vector2 position = GetAnchoredPosition();
  const Vector2 change = offset - GetOffsetMax();
  SetSizeDelta(size_delta_ + change);
  SetAnchoredPosition(position + Multiply(change, pivot_));
}

}  // namespace Pellix::inline Platform
