/*
 * Maps a touch along the control's width to a value, and the value back to the anchors of the
 * handle and the fill. Touches arrive through `MoveTo` and, like changes of the limits, end in
 * `SetValue`, which rounds, clamps, shows and reports the value.
 */
#include "platform/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

void Slider::SetMin(float min) {
  min_ = min;
  // Clamps the current value to the new range. A value cut off here doesn't come back when the
  // range widens again.
  SetValue(value_);
}
void Slider::SetMax(float max) {
  max_ = max;
  SetValue(value_);
}
void Slider::SetWholeNumbers(bool whole) {
  has_whole_numbers_ = whole;
  SetValue(value_);
}

void Slider::SetValue(float value) {
  // NaN would pass through the clamping, and as it differs even from itself, each call would
  // report a change.
  if (std::isnan(value)) return;
  if (has_whole_numbers_) value = std::round(value);
  // The minimum is applied last and so wins: with a minimum of 5 and a maximum of 3, a value of 4
  // becomes 5.
  const float last = std::exchange(value_, std::max(std::min(value, max_), min_));
  Show();
  // Sent last, so that listeners find the new value already shown.
  if (value_ != last) OnValueChanged.Send(value_);
}

void Slider::SetHandle(const Ref<RectTransform>& handle) {
  handle_ = handle;
  Show();
}
void Slider::SetFill(const Ref<RectTransform>& fill) {
  fill_ = fill;
  Show();
}

void Slider::OnEnable() {
  Selectable::OnEnable();
  // A blueprint applies this object's settings first, and places the children later.
  Show();
}

void Slider::OnCopied(const CopiedObjects& copies) {
  Selectable::OnCopied(copies);
  copies.Repoint(handle_);
  copies.Repoint(fill_);
}

void Slider::Show() {
  // An empty or reversed range counts as 0, which avoids a division by zero.
  const float share = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
  if (handle_) {
    handle_->SetAnchorMin({share, handle_->GetAnchorMin().Y});
    handle_->SetAnchorMax({share, handle_->GetAnchorMax().Y});
  }
  // Only the right anchor moves, so the fill stretches, while the handle shifts as a whole.
  if (fill_) fill_->SetAnchorMax({share, fill_->GetAnchorMax().Y});
}

void Slider::MoveTo(const PointerData& pointer) {
  const Ref<SceneObject> object = GetObject();
  const Ref<RectTransform> frame = object->Get<RectTransform>();
  if (!frame || !CanInteract() || frame->GetRect().Width <= 0) return;
  const float x = GetPointOn(*object, pointer).X - frame->GetRect().X;
  // With a width of 200 and a range from 0 to 10, an `x` of 50 gives 2.5. Touches beyond the edges
  // are clamped by `SetValue`.
  SetValue(min_ + (max_ - min_) * x / frame->GetRect().Width);
}

void Slider::OnPressed(const PointerData& pointer) {
  Selectable::OnPressed(pointer);
  MoveTo(pointer);
}

void Slider::OnHeld(const PointerData& pointer) { MoveTo(pointer); }

}  // namespace Pellix::inline Platform
