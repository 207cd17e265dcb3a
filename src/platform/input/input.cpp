/*
 * Collects reported input in one shared state and publishes it once a frame. The reporting
 * functions fill queues, counters and the last mouse position; `InputEvents::BeginFrame` turns
 * these into what the getters of `Input` return until the next frame. The left mouse button is
 * also reported as a finger, so code that reads touches works with a mouse too.
 */
#include "platform/input/input.h"

#include <vector>

#include "platform/input/fingers.h"
#include "platform/input/keys.h"
#include "platform/system/clock.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

constexpr int kMouseFinger = 0;
constexpr int kLeftButton = 0;

struct State {
  Fingers AllFingers;
  double TouchTime = 0;
  Keys AllKeys;
  Keys MouseButtons;
  Vector2 MousePosition;  // Last reported.
  float Notches = 0;      // Since the last frame.
  Vector2 ShownMousePosition;
  float ScrollDelta = 0;
  std::vector<Keystroke> Keystrokes;  // Since the last frame.
  std::vector<Keystroke> ShownKeystrokes;
};
State state;

}  // namespace

int Input::GetTouchCount() { return static_cast<int>(state.AllFingers.GetTouches().size()); }
const Touch& Input::GetTouch(int index) {
  // `at` throws `std::out_of_range` for an index that is too large, and for a negative one, which
  // becomes a huge `size_t`.
  return state.AllFingers.GetTouches().at(static_cast<size_t>(index));
}
double Input::GetTouchTime() { return state.TouchTime; }

Vector2 Input::GetMousePosition() { return state.ShownMousePosition; }
bool Input::GetMouseButton(int button) { return state.MouseButtons.IsHeld(button); }
float Input::GetScrollDelta() { return state.ScrollDelta; }
bool Input::GetKeyDown(int key) { return state.AllKeys.IsPressed(key); }
bool Input::GetKey(int key) { return state.AllKeys.IsHeld(key); }
bool Input::GetKeyUp(int key) { return state.AllKeys.IsReleased(key); }
std::span<const Keystroke> Input::GetKeystrokes() { return state.ShownKeystrokes; }

void InputEvents::PressFinger(int finger, Vector2 position) {
  state.AllFingers.Press(finger, position);
}
void InputEvents::MoveFinger(int finger, Vector2 position) {
  state.AllFingers.Move(finger, position);
}
void InputEvents::LiftFinger(int finger, Vector2 position) {
  state.AllFingers.Lift(finger, position);
}

void InputEvents::MoveMouse(Vector2 position) {
  state.MousePosition = position;
  // Has no effect while the left button is up, so a hovering mouse makes no touch.
  MoveFinger(kMouseFinger, position);
}

void InputEvents::SetMouseButton(int button, bool is_down) {
  state.MouseButtons.Set(button, is_down);
  if (button != kLeftButton) return;
  if (is_down) {
    // The button comes without a position, so the touch begins where the mouse was last reported.
    PressFinger(kMouseFinger, state.MousePosition);
  } else {
    LiftFinger(kMouseFinger, state.MousePosition);
  }
}

void InputEvents::TurnWheel(float notches) { state.Notches += notches; }

void InputEvents::SetKey(int key, bool is_down, KeyModifiers modifiers) {
  state.AllKeys.Set(key, is_down);
  // A repeat of a held key adds a keystroke too, although `Keys::Set` ignores it.
  if (is_down) state.Keystrokes.push_back({.Key = key, .Modifiers = modifiers});
}

void InputEvents::TypeText(std::string_view text) {
  while (!text.empty()) state.Keystrokes.push_back({.Character = Text::TakeCharacter(text)});
}

void InputEvents::ReleaseAll() {
  // These ends wait like other events and show from the next frame on.
  state.AllFingers.CancelAll();
  state.AllKeys.ReleaseAll();
  state.MouseButtons.ReleaseAll();
}

void InputEvents::BeginFrame() {
  state.AllFingers.BeginFrame();
  for (const Touch& touch : state.AllFingers.GetTouches()) {
    // The time at which the touch is first shown, not that at which the press was reported.
    if (touch.Phase == TouchPhase::Began) state.TouchTime = Clock::GetPreciseRealTime();
  }
  state.AllKeys.BeginFrame();
  state.MouseButtons.BeginFrame();
  state.ShownMousePosition = state.MousePosition;
  state.ScrollDelta = state.Notches * 0.1F;
  state.Notches = 0;
  state.ShownKeystrokes.clear();
  // The list was cleared just before, so the swap also leaves an empty one for the next frame.
  state.ShownKeystrokes.swap(state.Keystrokes);
}

void InputEvents::Stop() { state = {}; }

}  // namespace Pellix::inline Platform
