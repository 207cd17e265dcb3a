#pragma once

#include "core/events/event_manager.h"
#include "platform/math/vector.h"

namespace Pellix {

class Entity;

/// A touch keeps the layer on which it began.
enum class InputLayer { WorldObjects, UIElements };

/// A finger that is down or was just lifted, or a hovering mouse. Positions are screen pixels.
struct TouchInfo {
  /// The input manager's slot: 0 or 1.
  int Id = 0;
  Vector2 Position;
  /// At the first drag of a touch, this is the position of the press.
  Vector2 LastPosition;
  /// The entity that was pressed; `DropTarget` is the one under the finger now. Mostly null.
  Entity* Target = nullptr;
  Entity* DropTarget = nullptr;
};

/// Receives the player's touches. An observer that eats a call keeps it from those that registered
/// later.
class IInputObserver {
 public:
  /// Called in each frame in which input is enabled, after the other calls.
  virtual EatResponse OnIdle(float /*dt*/) { return EatResponse::NotEaten; }

  virtual EatResponse OnPress(const TouchInfo&) { return EatResponse::NotEaten; }
  /// Not called while the touch can still become a tap or a swipe.
  virtual EatResponse OnDrag(const TouchInfo&) { return EatResponse::NotEaten; }
  /// Not called if disabling or enabling input has ended the touch.
  virtual EatResponse OnRelease(const TouchInfo&) { return EatResponse::NotEaten; }

  // Called after the release.
  virtual EatResponse OnTap(Entity* /*target*/, Vector2 /*position*/) {
    return EatResponse::NotEaten;
  }
  virtual EatResponse OnSwipe(Vector2 /*start*/, Vector2 /*end*/) { return EatResponse::NotEaten; }

  // `OnMove` needs a device that can hover, `OnScroll` one with a wheel.
  virtual EatResponse OnMove(const TouchInfo&) { return EatResponse::NotEaten; }
  virtual EatResponse OnScroll(float /*delta*/, const TouchInfo&) { return EatResponse::NotEaten; }

 protected:
  ~IInputObserver() = default;
};

class IKeyboardObserver {
 public:
  virtual void OnKeyDown(int key) = 0;
  virtual void OnKeyActive(int key) = 0;
  virtual void OnKeyUp(int key) = 0;

 protected:
  ~IKeyboardObserver() = default;
};

}  // namespace Pellix
