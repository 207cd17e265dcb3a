/*
 * Follows each finger from press to release and reports it to observers. OnUpdate polls the
 * device, matches its pointers to slots and passes them to Press, Drag, Release or Hover;
 * scrolling and the idle call come last. A press picks the layer and target by raycast, the slot
 * keeps them, and the slot's gesture decides which calls are due. Two counters decide whether
 * input is enabled, and a change between the two states empties the slots.
 */
#include "camera_input/input_manager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "camera_input/ui_camera.h"
#include "core/logging/debug.h"
#include "platform/input/input.h"
#include "platform/rendering/screen.h"

namespace Pellix {

static constexpr float kScrollThreshold = 0.03F;

// The slots are sized through device_, since the parameter has already been moved from. This
// relies on device_ being declared before slots_.
InputManager::InputManager(double game_time, std::unique_ptr<IInputDevice> device,
                           WorldCamera* world_camera, UICamera* ui_camera, float tap_tolerance,
                           float swipe_tolerance)
    : device_(std::move(device)),
      world_camera_(world_camera),
      ui_camera_(ui_camera),
      tap_tolerance_(tap_tolerance),
      swipe_tolerance_(swipe_tolerance),
      time_last_(game_time),
      slots_(device_->GetMaxPointers()) {}

Subscription InputManager::RegisterObserver(IInputObserver* observer, InputLayer layer) {
  const auto index = static_cast<size_t>(layer);
  observers_[index].Add(observer);
  return Subscription([self = Ref(this), observer, index] {
    if (self) self->observers_[index].Remove(observer);
  });
}

Subscription InputManager::RegisterObserver(IKeyboardObserver* observer, int key) {
  key_observers_[key].Add(observer);
  return Subscription([self = Ref(this), observer, key] {
    if (self) self->key_observers_[key].Remove(observer);
  });
}

// Empties the lists but keeps the map's entries, so the iterators of a HandleKeyboard loop stay
// valid if an observer calls this.
void InputManager::UnregisterAll() {
  for (auto& observers : observers_) observers.Clear();
  for (auto& [key, observers] : key_observers_) observers.Clear();
}

bool InputManager::Dispatch(InputLayer layer, auto call) {
  bool is_eaten = false;
  // The assignment's value is also the lambda's result, which tells the list whether the call was
  // eaten.
  observers_[static_cast<size_t>(layer)].Dispatch(
      [&](IInputObserver& observer) { return is_eaten = call(observer) == EatResponse::Eaten; });
  return is_eaten;
}

void InputManager::OnUpdate(double game_time) {
  // The time is taken even while input is disabled, so that the first idle call afterwards gets
  // the length of one frame and not of the whole pause.
  const auto dt = static_cast<float>(game_time - std::exchange(time_last_, game_time));
  if (!IsEnabled()) return;

  pointers_.clear();
  device_->ReadPointers(pointers_);
  for (const Pointer& pointer : pointers_) {
    const int id = FindSlot(pointer.Id);
    // A finger without a slot can only start with a press. One that is still down after
    // ResetAllTouches reports Dragged and is therefore ignored until it is lifted and pressed
    // again.
    if (id < 0) {
      if (pointer.State == PointerState::Pressed) Press(pointer, game_time);
      if (pointer.State == PointerState::Moved) Hover(pointer.Position);
    } else if (pointer.State == PointerState::Released) {
      Release(id, pointer.Position);
    } else {
      Drag(id, pointer.Position, game_time);
    }
    // Stored after the calls above, so that Hover still finds the previous position, and before
    // scrolling, which has no position of its own.
    last_position_ = pointer.Position;
  }
  if (const float delta = device_->GetScrollDelta(); delta != 0) Scroll(delta);

  const auto idle = [dt](IInputObserver& observer) { return observer.OnIdle(dt); };
  // Unlike a touch, which stays on one layer, the idle call goes on to the world if no UI observer
  // eats it.
  if (!Dispatch(InputLayer::UIElements, idle)) Dispatch(InputLayer::WorldObjects, idle);
}

void InputManager::Press(const Pointer& pointer, double time) {
  const auto free = std::find(slots_.begin(), slots_.end(), std::nullopt);
  // Input is checked again because an observer of an earlier pointer in this frame may have
  // disabled it.
  if (free == slots_.end() || !IsEnabled()) return;
  const Hit hit = RaycastAllLayers(InputLayer::UIElements, pointer.Position);
  *free = Slot{pointer.Id, hit.Layer, hit.Target, Gesture(pointer.Position, time)};
  // Observers get the index of the slot as the id, not the finger id of the device. The slot is
  // filled before they are called, so they can already query it.
  const TouchInfo touch = {static_cast<int>(free - slots_.begin()), pointer.Position,
                           pointer.Position, hit.Target, hit.Target};
  Dispatch(hit.Layer, [&](IInputObserver& observer) { return observer.OnPress(touch); });
}

void InputManager::Drag(int id, Vector2 position, double time) {
  Slot& slot = *slots_[id];
  // The gesture must see every movement, even those that aren't reported, since it measures speed
  // from the previous one.
  const Gesture::Step step = slot.Gesture.Move(position, time, GetTolerances());
  if (step.Kind != Gesture::Kind::Drag) return;
  // A touch that began in the world looks for drop targets only there, even above the UI. One that
  // began on the UI tries the UI first and then the world.
  const TouchInfo touch = {id, position, step.From, slot.Target.Get(),
                           RaycastAllLayers(slot.Layer, position).Target};
  Dispatch(slot.Layer, [&](IInputObserver& observer) { return observer.OnDrag(touch); });
}

void InputManager::Release(int id, Vector2 position) {
  // The slot is emptied before any observer runs, so IsPressed no longer counts this finger. What
  // follows works on the copy and doesn't depend on what observers do to the slots.
  const Slot slot = *std::exchange(slots_[id], std::nullopt);
  const Gesture::Step step = slot.Gesture.End(position, GetTolerances());
  const TouchInfo touch = {id, position, step.From, slot.Target.Get(),
                           RaycastAllLayers(slot.Layer, position).Target};
  Dispatch(slot.Layer, [&](IInputObserver& observer) { return observer.OnRelease(touch); });

  if (step.Kind == Gesture::Kind::Drag) return;
  const Vector2 start = slot.Gesture.GetStart();
  // This is a separate dispatch: eating OnRelease doesn't hold back the tap or swipe. A tap is
  // reported where the finger went down, not where it was lifted.
  Dispatch(slot.Layer, [&](IInputObserver& observer) {
    return step.Kind == Gesture::Kind::Tap ? observer.OnTap(slot.Target.Get(), start)
                                           : observer.OnSwipe(start, position);
  });
}

void InputManager::Hover(Vector2 position) {
  const Hit hit = RaycastAllLayers(InputLayer::UIElements, position);
  const TouchInfo touch = {0, position, last_position_, hit.Target, hit.Target};
  Dispatch(hit.Layer, [&](IInputObserver& observer) { return observer.OnMove(touch); });
}

void InputManager::Scroll(float delta) {
  scrolled_ += delta;
  // Small deltas add up until they reach the threshold in the direction of the latest one. Two of
  // 0.01 do nothing and a third of 0.02 gets through; after 0.02, a delta of -0.04 leaves -0.02
  // and does nothing yet.
  if (std::copysign(1.0F, delta) * scrolled_ < kScrollThreshold) return;
  scrolled_ = 0;
  const Hit hit = RaycastAllLayers(InputLayer::UIElements, last_position_);
  const TouchInfo touch = {0, last_position_, last_position_, hit.Target, hit.Target};
  Dispatch(hit.Layer, [&](IInputObserver& observer) { return observer.OnScroll(delta, touch); });
}

void InputManager::ReleaseSubordinates(const IInputObserver* observer, InputLayer layer, int id) {
  if (id < 0 || id >= static_cast<int>(slots_.size()) || !slots_[id]) return;
  const Vector2 position = slots_[id]->Gesture.GetLast();
  const TouchInfo touch = {id, position, position, slots_[id]->Target.Get()};
  bool is_past = false;
  const auto release = [&](IInputObserver& other) {
    // The flag is tested before it is set, so the observer itself is skipped. It stays set for the
    // second dispatch: with A and B on the UI and C in the world, a call for A releases B and
    // then, unless B eats it, C. The slot itself stays occupied.
    if (is_past) return other.OnRelease(touch);
    is_past = &other == observer;
    return EatResponse::NotEaten;
  };
  if (!Dispatch(layer, release) && is_past && layer == InputLayer::UIElements) {
    Dispatch(InputLayer::WorldObjects, release);
  }
}

void InputManager::HandleKeyboard() {
  if (!device_->HasKeyboard()) return;
  // Each pass covers all the keys before the next begins, so every OnKeyDown of a frame comes
  // before any OnKeyActive or OnKeyUp. IsEnabled isn't consulted here.
  for (const auto& pass : {std::pair(&Input::GetKeyDown, &IKeyboardObserver::OnKeyDown),
                           std::pair(&Input::GetKey, &IKeyboardObserver::OnKeyActive),
                           std::pair(&Input::GetKeyUp, &IKeyboardObserver::OnKeyUp)}) {
    for (auto& entry : key_observers_) {
      if (!pass.first(entry.first)) continue;
      entry.second.Dispatch(
          [&](IKeyboardObserver& observer) { (observer.*pass.second)(entry.first); });
    }
  }
}

int InputManager::FindSlot(int finger_id) const {
  for (size_t id = 0; id < slots_.size(); id++) {
    if (slots_[id] && slots_[id]->FingerId == finger_id) return static_cast<int>(id);
  }
  return -1;
}

InputManager::Hit InputManager::RaycastAllLayers(InputLayer highest, Vector2 position) const {
  if (highest == InputLayer::UIElements && ui_camera_) {
    if (const auto target = ui_camera_->Raycast(position)) return {InputLayer::UIElements, *target};
  }
  // The world is the fallback: a press on nothing belongs to it, with a null target.
  return {InputLayer::WorldObjects, world_camera_ ? world_camera_->Raycast(position) : nullptr};
}

Gesture::Tolerances InputManager::GetTolerances() const {
  // The width is read anew for each call, so the tolerances follow a change of resolution. On a
  // screen 1000 pixels wide, a tap tolerance of 0.02 gives a radius of 20 pixels.
  const auto width = static_cast<float>(Screen::GetWidth());
  return {tap_tolerance_ * width, swipe_tolerance_ * width};
}

void InputManager::IncDisable() {
  const bool was_enabled = IsEnabled();
  disable_count_++;
  if (was_enabled && !IsEnabled()) MakeUICameraInteractable(false);
}

void InputManager::DecDisable() {
  // The count must not fall below 0, because IsEnabled compares it with exactly 0 and would take
  // -1 for disabled.
  if (disable_count_ == 0) {
    return Debug::LogError(
        "Too many DecDisable input calls, please check IncDisable and DecDisable pairing");
  }
  const bool was_enabled = IsEnabled();
  disable_count_--;
  if (!was_enabled && IsEnabled()) MakeUICameraInteractable(true);
}

void InputManager::PushEnable() {
  // This forgets the current touches even if input was already enabled.
  enable_count_++;
  MakeUICameraInteractable(true);
}

void InputManager::PopEnable() {
  // A surplus call leaves the count at 0 without an error, unlike DecDisable.
  enable_count_ = std::max(enable_count_ - 1, 0);
  if (!IsEnabled()) MakeUICameraInteractable(false);
}

void InputManager::MakeUICameraInteractable(bool interactable) {
  if (ui_camera_) ui_camera_->SetInteractable(interactable);
  ResetAllTouches();
}

bool InputManager::IsPressed() const {
  return std::any_of(slots_.begin(), slots_.end(),
                     [](const auto& slot) { return slot.has_value(); });
}

// Observers aren't told: a touch that is forgotten here gets no OnRelease, tap or swipe.
void InputManager::ResetAllTouches() { std::fill(slots_.begin(), slots_.end(), std::nullopt); }

}  // namespace Pellix
