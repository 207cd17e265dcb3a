#pragma once

#include <vector>

#include "platform/math/vector.h"

namespace Pellix {

/// `Dragged`: still down, even if it doesn't move. `Moved`: moved without being down.
enum class PointerState { Pressed, Dragged, Released, Moved };

struct Pointer {
  /// Doesn't change while the pointer is down.
  int Id;
  Vector2 Position;
  PointerState State;
};

/// What the input manager polls once a frame.
class IInputDevice {
 public:
  virtual ~IInputDevice() = default;

  /// At least 1. The input manager ignores further pointers that are down at the same time.
  virtual int GetMaxPointers() const = 0;
  virtual bool HasKeyboard() const { return false; }
  /// Appends the pointers of this frame. Must be called before `GetScrollDelta`.
  virtual void ReadPointers(std::vector<Pointer>& pointers) = 0;
  virtual float GetScrollDelta() const { return 0; }
};

/// The device that the game uses. On a PC the mouse works as a finger.
class TwoFingerTouchScreen final : public IInputDevice {
 public:
  int GetMaxPointers() const override { return 2; }
  void ReadPointers(std::vector<Pointer>& pointers) override;
};

class OneButtonScrollableMouseAndKeyboard final : public IInputDevice {
 public:
  int GetMaxPointers() const override { return 1; }
  bool HasKeyboard() const override { return true; }
  void ReadPointers(std::vector<Pointer>& pointers) override;
  /// 0 while the mouse is outside of the window.
  float GetScrollDelta() const override;

 private:
  Vector2 position_ = {-1, -1};
  bool is_pressed_ = false;
};

}  // namespace Pellix
