#include "platform/ui/pointer_input_module.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/math/rect.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/step_list.h"
#include "platform/system/clock.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/input_field.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

namespace {

constexpr double kDoubleClickSeconds = 0.3;

StepList<PointerInputModule> modules;

Ref<SceneObject> FindTopmost(const EventSystem& system, const PointerData& pointer) {
  static std::vector<RaycastResult> hits;
  system.RaycastAll(pointer, hits);
  return hits.empty() ? nullptr : hits.front().Object;
}

/// The nearest object at or above `hit` that handles touches.
Ref<SceneObject> FindListener(Ref<SceneObject> hit) {
  while (hit && !hit->Get<Selectable>() && !hit->Get<EventTrigger>()) hit = hit->GetParent();
  return hit;
}

/// The control at `object` if it `TakesHeldPresses`, or null.
Ref<Selectable> FindTrigger(const Ref<SceneObject>& object) {
  const Ref<Selectable> control = object ? object->Get<Selectable>() : nullptr;
  return control && control->TakesHeldPresses ? control : nullptr;
}

/// The nearest list at or above `hit` that the player can scroll.
Ref<ScrollView> FindScroller(Ref<SceneObject> hit) {
  for (; hit; hit = hit->GetParent()) {
    const Ref<ScrollView> view = hit->Get<ScrollView>();
    if (view && view->CanScroll()) return view;
  }
  return nullptr;
}

/// Calls `send` with the object's `T`, if that is enabled and active. Only logs exceptions.
template <class T>
void Tell(Ref<SceneObject> object, const std::function<void(T&)>& send) {
  if (!object || !object->IsActiveInHierarchy()) return;
  const Ref<T> listener = object->Get<T>();
  if (!listener || !listener->IsEnabled()) return;
  try {
    send(*listener);
  } catch (...) {
    Console::WriteException(std::current_exception(), "an event of the user interface");
  }
}

/// Printable keys control fights, where a click only at the release would come too late.
bool ClicksWhenPressed(int key) { return key >= ' ' && key < KeyCode::DELETE; }

void SendClick(const Ref<SceneObject>& target) {
  Tell<Selectable>(target, [](Selectable& control) { control.OnClicked(); });
}

bool IsOnScreen(Vector2 point) {
  return Rect{0, 0, static_cast<float>(Screen::GetWidth()), static_cast<float>(Screen::GetHeight())}
      .Contains(point);
}

}  // namespace

void PointerInputModule::OnEnable() { modules.Add(*this); }
void PointerInputModule::OnDisable() {
  modules.Remove(*this);
  LetGo();
}

void PointerInputModule::LetGo() {
  held_keys_.clear();
  for (const auto& [id, press] : std::exchange(presses_, {})) {
    if (press.IsScrolling && press.Scroller) press.Scroller->EndDrag();
    Release(press.Target, pointers_[id]);
  }
}

void PointerInputModule::Release(const Ref<SceneObject>& target, const PointerData& pointer) const {
  for (const auto& [id, other] : presses_) {
    if (other.Target == target) return;
  }
  Tell<Selectable>(target, [&](Selectable& control) { control.OnReleased(pointer); });
  Tell<EventTrigger>(target, [&](EventTrigger& trigger) { trigger.OnPointerUp.Send(pointer); });
}

PointerData* PointerInputModule::GetPointerData(int id, bool create) {
  const auto found = pointers_.find(id);
  if (found != pointers_.end()) return &found->second;
  return create ? &(pointers_[id] = {id, {}}) : nullptr;
}

bool PointerInputModule::IsKeyTaken(int key) {
  bool is_taken = false;
  modules.Step([&](const PointerInputModule& module) {
    is_taken = is_taken || !module.reaction_time_.IsOver() ||
               std::ranges::count(module.held_keys_, key) > 0;
  });
  return is_taken;
}

void PointerInputModule::IgnoreKeysForAMoment() {
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  const Ref<PointerInputModule> module =
      system ? system->GetObject()->Get<PointerInputModule>() : nullptr;
  if (module) module->reaction_time_.Start();
}

void PointerInputModule::StepCurrent() {
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  modules.Step([&](PointerInputModule& module) {
    const bool is_current = system && module.GetObject() == system->GetObject();
    if (is_current) return module.Step(*system);
    // A module that isn't current doesn't notice when its touches end.
    module.LetGo();
  });
}

void PointerInputModule::Step(EventSystem& system) {
  // Handlers may destroy the module or its system; both stay in memory until the frame is over.
  const Ref<PointerInputModule> self = this;
  for (int i = 0; i < Input::GetTouchCount() && self && IsEnabled(); i++) {
    const Touch& touch = Input::GetTouch(i);
    GetPointerData(touch.FingerId, /*create=*/true)->Position = touch.Position;
    const PointerData pointer = {touch.FingerId, touch.Position};
    if (touch.Phase == TouchPhase::Began) {
      Begin(system, pointer);
    } else if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled) {
      End(system, pointer, /*can_click=*/touch.Phase == TouchPhase::Ended);
    } else {
      Move(system, pointer);
    }
  }
  if (self && Input::GetScrollDelta() != 0) TurnWheel(system);
  if (self && IsEnabled()) StepKeys(system);
}

void PointerInputModule::StepKeys(EventSystem& system) {
  // `held_keys_` and the list of controls may change in any handler.
  for (size_t i = held_keys_.size(); i > 0; i--) {
    if (i > held_keys_.size()) continue;
    const int key = held_keys_[i - 1];
    if (Input::GetKey(key) && IsHolding(-key)) continue;
    held_keys_.erase(held_keys_.begin() + static_cast<ptrdiff_t>(i - 1));
    End(system, pointers_[-key], /*can_click=*/!ClicksWhenPressed(key));
  }
  const std::vector<Selectable*>& controls = Selectable::GetAllWithKeys();
  for (size_t i = 0; i < controls.size(); i++) {  // NOLINT(modernize-loop-convert)
    const int key = controls[i]->GetKey();
    // While a text field has the focus, no key but Escape presses a control.
    if (InputField::IsAnyFocused() && key != KeyCode::ESCAPE) continue;
    const bool takes_key =
        controls[i]->TakesHeldPresses ? Input::GetKey(key) : Input::GetKeyDown(key);
    if (takes_key) PressByKey(system, key);
  }
}

void PointerInputModule::PressByKey(EventSystem& system, int key) {
  if (!IsEnabled() || !reaction_time_.IsOver() || std::ranges::count(held_keys_, key) > 0) return;
  const auto get_pointer = [key](const Selectable& any) {
    return PointerData{-key, GetMiddleOnScreen(*any.GetObject())};
  };
  const auto can_press = [&](const Selectable* any) {
    if (any->GetKey() != key || !any->CanInteract()) return false;
    // A key only presses a control that a touch on its middle would press.
    const PointerData pointer = get_pointer(*any);
    return IsOnScreen(pointer.Position) &&
           FindListener(FindTopmost(system, pointer)) == any->GetObject();
  };
  static std::vector<Selectable*> found;
  found.clear();
  std::ranges::copy_if(Selectable::GetAllWithKeys(), std::back_inserter(found), can_press);
  // With several candidates the key is ambiguous, but Escape presses the last one.
  if (found.empty() || (found.size() > 1 && key != KeyCode::ESCAPE)) return;
  const Ref<SceneObject> control = found.back()->GetObject();
  const PointerData pointer = get_pointer(*found.back());
  held_keys_.push_back(key);
  pointers_[pointer.Id] = pointer;
  Begin(system, pointer);
  const auto press = presses_.find(pointer.Id);
  if (ClicksWhenPressed(key) && press != presses_.end() && press->second.Target) {
    SendClick(control);
  }
}

bool PointerInputModule::IsRepeated(const EventSystem& system, const PointerData& pointer) const {
  return Clock::GetPreciseRealTime() - last_click_.Time < kDoubleClickSeconds &&
         Length(pointer.Position - last_click_.Position) <=
             static_cast<float>(system.GetDragThreshold());
}

void PointerInputModule::Begin(EventSystem& system, const PointerData& pointer) {
  const Ref<SceneObject> hit = FindTopmost(system, pointer);
  const Ref<SceneObject> target = FindListener(hit);
  const double now = Clock::GetPreciseRealTime();
  // A double click is meant for what was visible before it, not for what its first click has opened
  // or uncovered. If the second press lasts longer, or follows a shot, it may be for a trigger.
  if (IsRepeated(system, pointer) && target != last_click_.Target) {
    const double wait = FindTrigger(last_click_.Target) ? 0 : kDoubleClickSeconds;
    presses_[pointer.Id] = {.Start = pointer.Position, .FreeFrom = now + wait};
    return;
  }
  const Ref<Selectable> control = hit ? hit->GetUpward<Selectable>() : nullptr;
  const bool keeps_touch = control && control->KeepsTouch() && control->CanInteract();
  Press press = {target, keeps_touch ? nullptr : FindScroller(hit), pointer.Position};
  if (!target && !press.Scroller) press.FreeFrom = now;
  presses_[pointer.Id] = press;
  if (press.Scroller) press.Scroller->Hold();
  system.SetSelectedObject(control ? control->GetObject() : nullptr);
  Tell<Selectable>(press.Target, [&](Selectable& pressed) { pressed.OnPressed(pointer); });
  Tell<EventTrigger>(press.Target,
                     [&](EventTrigger& trigger) { trigger.OnPointerDown.Send(pointer); });
}

void PointerInputModule::Move(EventSystem& system, const PointerData& pointer) {
  const auto found = presses_.find(pointer.Id);
  if (found == presses_.end()) return;
  Press& press = found->second;
  if (press.Target && !IsHolding(pointer.Id)) {
    press.FreeFrom = 0;
    return Release(std::exchange(press.Target, nullptr), pointer);
  }
  if (press.FreeFrom <= Clock::GetPreciseRealTime()) {
    const PointerData start = {pointer.Id, press.Start};
    const Ref<Selectable> trigger = FindTrigger(FindListener(FindTopmost(system, start)));
    if (trigger && trigger->CanInteract()) return Begin(system, start);
  }
  const bool is_far =
      Length(pointer.Position - press.Start) > static_cast<float>(system.GetDragThreshold());
  if (press.Scroller && !press.IsScrolling && is_far && press.Scroller->CanScroll()) {
    // A list follows one finger at a time.
    press.IsScrolling = !press.Scroller->IsDragged();
    if (press.IsScrolling) press.Scroller->BeginDrag(pointer);
    return Release(std::exchange(press.Target, nullptr), pointer);
  }
  if (press.IsScrolling && press.Scroller) press.Scroller->Drag(pointer);
  Tell<Selectable>(press.Target, [&](Selectable& control) { control.OnHeld(pointer); });
}

bool PointerInputModule::IsHolding(int id) const {
  const auto press = presses_.find(id);
  if (press == presses_.end() || !press->second.Target) return false;
  const Ref<Selectable> trigger = FindTrigger(press->second.Target);
  return !trigger || trigger->CanInteract();
}

void PointerInputModule::End(const EventSystem& system, const PointerData& pointer,
                             bool can_click) {
  const auto found = presses_.find(pointer.Id);
  if (found == presses_.end()) return;
  const Press press = found->second;
  presses_.erase(found);
  if (press.IsScrolling && press.Scroller) press.Scroller->EndDrag();
  // Determined first, since the callbacks for the release may move or hide the target.
  const bool is_clicked =
      press.Target && can_click && FindListener(FindTopmost(system, pointer)) == press.Target;
  if (is_clicked) last_click_ = {press.Target, pointer.Position, Clock::GetPreciseRealTime()};
  Release(press.Target, pointer);
  if (is_clicked) SendClick(press.Target);
}

void PointerInputModule::TurnWheel(const EventSystem& system) const {
  const Ref<ScrollView> scroller =
      FindScroller(FindTopmost(system, {0, Input::GetMousePosition()}));
  if (scroller) scroller->TurnWheel(Input::GetScrollDelta());
}

}  // namespace Pellix::inline Platform
