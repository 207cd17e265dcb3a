/*
 * Translates the platform's touches and mouse into the pointers that the input manager polls. The
 * touch screen keeps no state, while the mouse compares each reading with the previous one to find
 * presses, releases and movement.
 */
#include "camera_input/input_devices.h"

#include <utility>

#include "platform/input/input.h"
#include "platform/rendering/screen.h"

namespace Pellix {

void TwoFingerTouchScreen::ReadPointers(std::vector<Pointer>& pointers) {
  for (int i = 0; i < Input::GetTouchCount(); i++) {
    const Touch& touch = Input::GetTouch(i);
    PointerState state = PointerState::Dragged;
    if (touch.Phase == TouchPhase::Began) state = PointerState::Pressed;
    // A canceled touch is released like a lifted one, so that its finger doesn't stay down for the
    // input manager.
    if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled) {
      state = PointerState::Released;
    }
    pointers.push_back({touch.FingerId, touch.Position, state});
  }
}

void OneButtonScrollableMouseAndKeyboard::ReadPointers(std::vector<Pointer>& pointers) {
  const Vector2 old_position = std::exchange(position_, Input::GetMousePosition());
  const bool was_pressed = std::exchange(is_pressed_, Input::GetMouseButton(0));
  if (is_pressed_) {
    pointers.push_back({0, position_, was_pressed ? PointerState::Dragged : PointerState::Pressed});
  } else if (was_pressed || !(old_position == position_)) {
    pointers.push_back({0, position_, was_pressed ? PointerState::Released : PointerState::Moved});
  }
}

float OneButtonScrollableMouseAndKeyboard::GetScrollDelta() const {
  // Uses the position stored by ReadPointers, which is why that must run first.
  const bool is_inside = position_.X >= 0 && position_.X < static_cast<float>(Screen::GetWidth()) &&
                         position_.Y >= 0 && position_.Y < static_cast<float>(Screen::GetHeight());
  return is_inside ? Input::GetScrollDelta() : 0;
}

}  // namespace Pellix
