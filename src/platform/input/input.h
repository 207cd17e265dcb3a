#pragma once

#include <string>
#include <string_view>

#include "platform/vector.h"

namespace Pellix::inline Platform {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  /// Stays while the finger is down. The mouse is finger 0.
  int FingerId = 0;
  /// Pixels of the screen, from its lower left corner.
  Vector2 Position;
  TouchPhase Phase = TouchPhase::Began;
};

/// What the player's fingers, mouse and keys do. It stands still for a whole frame.
class Input {
 public:
  // Every touch is seen to begin and to end, in different frames, however short it was.
  static int GetTouchCount();
  /// `index`: from 0, below the count.
  static const Touch& GetTouch(int index);

  static Vector2 GetMousePosition();
  /// Whether the button (0: the left one) is held.
  static bool GetMouseButton(int button);
  /// 0.1 for each notch of the wheel, upwards positive.
  static float GetScrollDelta();

  // Keys are numbered by the character they make: 13 is Return, 27 Escape.
  /// Pressed in this frame.
  static bool GetKeyDown(int key);
  /// Held, the frame in which it was pressed included.
  static bool GetKey(int key);
  /// Released in this frame.
  static bool GetKeyUp(int key);
  /// What the player has written since the last frame, whatever keys that took.
  static const std::string& GetTypedText();
};

/// What devices report, and tests that play the player. `Input` shows it from the next frame on.
class InputEvents {
 public:
  // Repeats, and reports of fingers that are not down, change nothing.
  static void PressFinger(int finger, Vector2 position);
  static void MoveFinger(int finger, Vector2 position);
  static void LiftFinger(int finger, Vector2 position);

  static void MoveMouse(Vector2 position);
  /// The left button (0) is a finger as well.
  static void SetMouseButton(int button, bool is_down);
  static void TurnWheel(float notches);
  static void SetKey(int key, bool is_down);
  static void TypeText(std::string_view text);

  /// The player looks elsewhere: all fingers are cancelled, all keys released.
  static void ReleaseAll();

 private:
  friend class Application;

  static void BeginFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
