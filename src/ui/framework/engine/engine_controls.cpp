/*
 * Connects buttons, input fields and sliders of the scene to the callbacks of their elements.
 * Constructors subscribe to the component's events and keep the subscriptions; handlers look up
 * the callback when the event arrives, so users can set or replace it at any time. `CleanUp` ends
 * the subscriptions before it clears the callbacks and the base. The slider also translates
 * between its own range and the component's, which differ while it snaps to ticks.
 */
#include "ui/framework/engine/engine_controls.h"

#include <algorithm>
#include <utility>

#include "platform/math/numbers.h"
#include "platform/scenes/application.h"
#include "platform/ui/event_trigger.h"

namespace Pellix::inline UI::inline Elements {

namespace {

/// Takes `callback` by value, since it may replace itself while it runs.
template <class Callback, class... Arguments>
void CallCopy(Callback callback, const Arguments&... arguments) {
  // An unset callback is skipped, so callers needn't check.
  if (callback) callback(arguments...);
}

EventTrigger& GetEventTrigger(SceneObject& object) {
  const Ref<EventTrigger> trigger = object.Get<EventTrigger>();
  return trigger ? *trigger : *object.Add<EventTrigger>();
}

}  // namespace

EngineButton::EngineButton(const Ref<SceneObject>& object, IElementFactory& factory)
    : EngineElement(object, factory, ElementType::Button) {
  EventTrigger& trigger = GetEventTrigger(*object);
  subscriptions_.push_back(button_->OnClick.Subscribe([this] { Click(); }));
  subscriptions_.push_back(trigger.OnPointerDown.Subscribe([this](const PointerData&) {
    if (!IsUsable()) return;
    // Set before the callback runs, and remembered so that a release is reported even if the
    // button is disabled in between.
    is_held_ = true;
    CallCopy(OnPress);
  }));
  subscriptions_.push_back(trigger.OnPointerUp.Subscribe([this](const PointerData&) {
    // Reports a release only after a press that counted. The flag is cleared first, so one press
    // gives at most one release.
    if (std::exchange(is_held_, false)) CallCopy(OnRelease);
  }));
  // Lets `ElementLink::Find` return this button for the object; ownership stays with the creator.
  ElementLink::Link(*this);
}

void EngineButton::CleanUp() {
  subscriptions_.clear();
  OnClick = OnPress = OnRelease = nullptr;
  EngineElement::CleanUp();
}

void EngineButton::Click() {
  // Two fingers on the button in the same frame must not buy twice.
  const int frame = Application::GetFrameCount();
  // The frame is stored before any callback runs, so a second click in frame 120 ends here, even
  // if it comes from within the first.
  if (std::exchange(last_click_frame_, frame) == frame) return;
  // `OnBeforeClick` may destroy the button. The `Ref` then reads as null, and `OnClick` isn't
  // touched.
  const Ref<IButton> self = this;
  OnBeforeClick();
  if (self) CallCopy(OnClick);
}

EngineInputField::EngineInputField(const Ref<SceneObject>& object, IElementFactory& factory)
    : EngineElement(object, factory, ElementType::InputField) {
  subscriptions_.push_back(
      field_->OnEndEdit.Subscribe([this](const std::string& text) { CallCopy(OnEndEdit, text); }));
  subscriptions_.push_back(field_->OnValueChanged.Subscribe(
      [this](const std::string& text) { CallCopy(OnValueChanged, text); }));
  subscriptions_.push_back(field_->OnValidate.Subscribe(
      [this](const std::string&, int, char32_t added, char32_t& answer) {
        // Runs a local copy, so the callback may replace itself. Without one, `answer` keeps the
        // value it came with.
        if (const auto validate = OnValidateInput) answer = validate(added);
      }));
}

void EngineInputField::CleanUp() {
  subscriptions_.clear();
  OnEndEdit = OnValueChanged = nullptr;
  OnValidateInput = nullptr;
  EngineElement::CleanUp();
}

EngineSlider::EngineSlider(const Ref<SceneObject>& object, IElementFactory& factory)
    : EngineElement(object, factory, ElementType::Slider) {
  // Both ends count as ticks: a range from 1 to 5 has 5.
  if (slider_->HasWholeNumbers()) tick_count_ = Numbers::ToInt32(max_ - min_) + 1;
  EventTrigger& trigger = GetEventTrigger(*object);
  subscriptions_.push_back(
      slider_->OnValueChanged.Subscribe([this](float) { CallCopy(OnThumbDrag); }));
  subscriptions_.push_back(
      trigger.OnPointerDown.Subscribe([this](const PointerData&) { CallCopy(OnThumbPress); }));
  subscriptions_.push_back(
      trigger.OnPointerUp.Subscribe([this](const PointerData&) { CallCopy(OnThumbRelease); }));
}

void EngineSlider::CleanUp() {
  subscriptions_.clear();
  OnThumbDrag = OnThumbPress = OnThumbRelease = nullptr;
  EngineElement::CleanUp();
}

float EngineSlider::GetThumbPosition() const {
  // An empty range has a single position, so its lower end is returned.
  if (slider_->GetMax() <= slider_->GetMin()) return min_;
  // While snapping, the component holds a tick index. With 5 ticks from 0 to 100, index 3 is a
  // share of 0.75 and gives 75.
  return tick_count_ < 1 ? slider_->GetValue() : min_ + (max_ - min_) * GetShare();
}

void EngineSlider::SetThumbPosition(float position) {
  // Returns before `std::clamp`, which needs ordered bounds, and before the division by the range.
  if (max_ <= min_) return SetShare(0);
  position = std::clamp(position, min_, max_);
  if (tick_count_ < 1) return slider_->SetValue(position);
  SetShare((position - min_) / (max_ - min_));
}

void EngineSlider::Reshape(float min, float max, int tick_count) {
  // Must be read before the range changes, since the share is what keeps the thumb in place on the
  // screen.
  const float share = GetShare();
  min_ = min;
  max_ = max;
  tick_count_ = tick_count;
  const bool snaps = tick_count >= 1;
  slider_->SetWholeNumbers(snaps);
  slider_->SetMin(snaps ? 0 : min);
  // Ticks are numbered from 0, so 5 ticks need a maximum of 4. A single tick leaves an empty
  // range.
  slider_->SetMax(snaps ? static_cast<float>(tick_count - 1) : max);
  SetShare(share);
}

float EngineSlider::GetShare() const {
  const float range = slider_->GetMax() - slider_->GetMin();
  // An empty range gives 0 instead of a division by zero.
  return range > 0 ? (slider_->GetValue() - slider_->GetMin()) / range : 0;
}

void EngineSlider::SetShare(float share) {
  slider_->SetValue(slider_->GetMin() + share * (slider_->GetMax() - slider_->GetMin()));
}

}  // namespace Pellix::inline UI::inline Elements
