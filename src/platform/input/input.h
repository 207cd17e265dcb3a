#pragma once

#include <span>
#include <string_view>

#include "platform/input/key_code.h"
#include "platform/math/vector.h"

namespace Pellix::inline Platform {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  /// Stays the same while the finger is down. The mouse is finger 0.
  int FingerId = 0;
  /// Pixels of the screen, from its lower left corner.
  Vector2 Position;
  TouchPhase Phase = TouchPhase::Began;
};

/// Modifier keys that are held with a key.
struct KeyModifiers {
  bool Shift = false;
  bool Control = false;
};

/// One piece of text input: a character, whatever keys produced it, or a key that is pressed or
/// repeats.
struct Keystroke {
  /// 0 for a key.
  char32_t Character = 0;
  int Key = 0;
  KeyModifiers Modifiers = {};
};

/// The state of touches, mouse and keys. It doesn't change within a frame.
class Input {
 public:
  // However short a touch is, it begins in one frame and ends in a later one.
  static int GetTouchCount();
  /// `index`: from 0, below `GetTouchCount()`.
  static const Touch& GetTouch(int index);
  /// When the latest touch began, on the clock `Clock::GetPreciseRealTime`; 0 before the first.
  static double GetTouchTime();

  static Vector2 GetMousePosition();
  /// Whether the button (0: the left one) is held.
  static bool GetMouseButton(int button);
  /// 0.1 for each notch of the wheel, upwards positive.
  static float GetScrollDelta();

  // Keys are numbered as `KeyCode` says.
  /// Pressed in this frame.
  static bool GetKeyDown(int key);
  /// Held, including the frame in which it was pressed.
  static bool GetKey(int key);
  /// Released in this frame.
  static bool GetKeyUp(int key);
  /// All since the last frame, in their order.
  static std::span<const Keystroke> GetKeystrokes();
};

/// Where devices, and tests in their place, report input. `Input` only changes in `BeginFrame`.
class InputEvents {
 public:
  // Pressing a finger that is down, and moving or lifting one that isn't, changes nothing.
  static void PressFinger(int finger, Vector2 position);
  static void MoveFinger(int finger, Vector2 position);
  static void LiftFinger(int finger, Vector2 position);

  static void MoveMouse(Vector2 position);
  /// The left button (0) also presses and lifts finger 0.
  static void SetMouseButton(int button, bool is_down);
  static void TurnWheel(float notches);
  /// Pressing a held key again means that the keyboard repeats it.
  static void SetKey(int key, bool is_down, KeyModifiers modifiers = {});
  static void TypeText(std::string_view text);

  /// Cancels all touches and releases all keys and mouse buttons, as when the window loses focus.
  static void ReleaseAll();

 private:
  friend class Application;

  static void BeginFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
