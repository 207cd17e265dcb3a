#include "platform/ui/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/math/trigonometry.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/event_system.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

namespace {

std::vector<ScrollView*> views;

/// Each second multiplies the speed by 2 ^ `kGlide`, the distance beyond an edge by 2 ^ `kReturn`.
constexpr float kGlide = -3;
constexpr float kReturn = -15;
/// In units a second. Below this the contents stop.
constexpr float kLeastSpeed = 5;
/// How far a notch of the wheel scrolls, in units.
constexpr float kNotch = 60;

Ref<RectTransform> GetFirstChild(const Ref<SceneObject>& object) {
  return object->GetChildCount() > 0 ? object->GetChild(0)->Get<RectTransform>() : nullptr;
}

}  // namespace

void ScrollView::OnEnable() { views.push_back(this); }
void ScrollView::OnDisable() {
  std::erase(views, this);
  is_dragged_ = false;
  velocity_ = {};
}

void ScrollView::SetAxes(bool is_horizontal, bool is_vertical) {
  is_horizontal_ = is_horizontal;
  is_vertical_ = is_vertical;
  if (!is_horizontal && !is_vertical) return;
  more_room_ = {is_horizontal ? ENDLESS : 0, is_vertical ? ENDLESS : 0};
}

Ref<RectTransform> ScrollView::GetViewport() const { return GetFirstChild(GetObject()); }
Ref<RectTransform> ScrollView::GetContent() const {
  const Ref<RectTransform> viewport = GetViewport();
  return viewport ? GetFirstChild(viewport->GetObject()) : nullptr;
}

Vector2 ScrollView::GetRange() const {
  const Ref<RectTransform> content = GetContent();
  if (!content) return {};
  const Rect& inner = content->GetRect();
  const Rect& outer = GetViewport()->GetRect();
  return {std::max(inner.Width - outer.Width, 0.0F), std::max(inner.Height - outer.Height, 0.0F)};
}

Vector2 ScrollView::GetNormalizedPosition() const {
  if (wanted_) return *wanted_;
  const Vector2 range = GetRange();
  return {range.X > 0 ? offset_.X / range.X : 0, range.Y > 0 ? 1 - offset_.Y / range.Y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  wanted_ = position;
  velocity_ = {};
}

void ScrollView::BeginDrag(const PointerData& pointer) {
  const Ref<RectTransform> viewport = GetViewport();
  if (!viewport) return;
  is_dragged_ = true;
  wanted_.reset();
  drag_start_ = GetPointOn(*viewport->GetObject(), pointer);
  drag_offset_ = last_offset_ = offset_;
}

void ScrollView::Drag(const PointerData& pointer) {
  const Ref<RectTransform> viewport = GetViewport();
  if (!is_dragged_ || !viewport) return;
  const Vector2 way = GetPointOn(*viewport->GetObject(), pointer) - drag_start_;
  if (!std::isfinite(way.X + way.Y)) return;
  const Vector2 range = GetRange();
  // Beyond an edge the contents move less than the finger.
  const auto stretch = [](float offset, float limit) {
    const float inside = std::clamp(offset, 0.0F, limit);
    return inside + (offset - inside) * 0.4F;
  };
  if (is_horizontal_) offset_.X = stretch(drag_offset_.X - way.X, range.X);
  if (is_vertical_) offset_.Y = stretch(drag_offset_.Y + way.Y, range.Y);
}

void ScrollView::TurnWheel(float delta) {
  const Vector2 range = GetRange();
  float& offset = is_vertical_ ? offset_.Y : offset_.X;
  const float limit = is_vertical_ ? range.Y : range.X;
  velocity_ = {};
  if (CanScroll()) offset = std::clamp(offset - delta * 10 * kNotch, 0.0F, limit);
}

void ScrollView::FitContent() const {
  const Ref<RectTransform> content = GetContent();
  const Ref<LayoutGroup> group = content ? content->GetObject()->Get<LayoutGroup>() : nullptr;
  if (!group || !group->IsEnabled()) return;
  const Rect& viewport = GetViewport()->GetRect();
  const Vector2 needed =
      group->GetPreferredSize(Vector2{viewport.Width, viewport.Height} + more_room_);
  content->SetSize({std::max(needed.X, viewport.Width), std::max(needed.Y, viewport.Height)});
}

/// Scrolls along one axis while the view isn't being dragged.
static void Glide(float& offset, float& velocity, float range, float dt) {
  const float inside = std::clamp(offset, 0.0F, range);
  if (offset != inside) {
    velocity = 0;
    offset = inside + (offset - inside) * Exp2(kReturn * dt);
    if (std::abs(offset - inside) < 0.5F) offset = inside;
    return;
  }
  velocity *= Exp2(kGlide * dt);
  if (std::abs(velocity) < kLeastSpeed) velocity = 0;
  offset += velocity * dt;
}

void ScrollView::Step(float dt) {
  const Vector2 range = GetRange();
  if (from_end_) {
    const Vector2 growth = range - *from_end_ - offset_;
    from_end_.reset();
    for (Vector2* offset : {&offset_, &drag_offset_, &last_offset_}) *offset = *offset + growth;
  }
  if (wanted_) {
    offset_ = {std::clamp(wanted_->X, 0.0F, 1.0F) * range.X,
               (1 - std::clamp(wanted_->Y, 0.0F, 1.0F)) * range.Y};
    wanted_.reset();
  } else if (!is_dragged_) {
    Glide(offset_.X, velocity_.X, range.X, dt);
    Glide(offset_.Y, velocity_.Y, range.Y, dt);
  } else if (dt > 0) {
    // Averaged with the last frames, since a finger slows down before it lifts.
    velocity_ = (velocity_ + (offset_ - last_offset_) * (1 / dt)) * 0.5F;
  }
  last_offset_ = offset_;
  Show();
}

void ScrollView::Show() const {
  const Ref<RectTransform> content = GetContent();
  if (!content) return;
  const Rect& inner = content->GetRect();
  const Rect& outer = GetViewport()->GetRect();
  const Ref<SceneObject> object = content->GetObject();
  // On an unscaled canvas, whole units keep letters sharp.
  const Vector3 place = {outer.X - inner.X - std::round(offset_.X),
                         outer.GetTop() - inner.GetTop() + std::round(offset_.Y),
                         object->GetLocalPosition().Z};
  if (!(object->GetLocalPosition() == place)) object->SetLocalPosition(place);
}

void ScrollView::FitAll() {
  for (const ScrollView* view : views) view->FitContent();
}
void ScrollView::StepAll(float dt) {
  for (ScrollView* view : views) view->Step(dt);
}

}  // namespace Pellix::inline Platform
