#pragma once

#include <optional>

#include "camera_input/input_observer.h"
#include "game/event_observers.h"
#include "platform/system/subscription.h"

namespace Vantor {

class MainCamera;

/// Turns the camera by drags that begin on the left half of the screen, and keeps the player's
/// character aiming at the centre of the picture.
class ThumbstickInputHandler final : private IInputObserver {
 public:
  ThumbstickInputHandler();

  /// The point that the character would hit along the line from `origin` through `poi`; without a
  /// hit, a distant point on the line.
  static Vector3 FindBetterPointOfInterest(const Vector3& origin, const Vector3& poi,
                                           const Entity& character);

 private:
  /// The touch that turns the camera.
  struct Press {
    int Id;
    /// The point from which the drag is measured; empty while the touch has no effect.
    std::optional<Vector2> Anchor = {};
    bool IsFirstDrag = true;
  };

  EatResponse OnPress(const TouchInfo& touch) override;
  EatResponse OnDrag(const TouchInfo& touch) override;
  EatResponse OnRelease(const TouchInfo& touch) override;
  EatResponse OnIdle(float dt) override;

  bool CanAct() const;
  void Anchor(Vector2 position);
  void Release();
  void Look(Vector2 offset);
  void UpdateLookTarget() const;

  MainCamera& camera_;
  std::optional<Press> press_;
  bool is_enabled_ = true;
  bool was_zooming_ = false;
  EventObservers events_;
  Subscription touches_;
};

}  // namespace Vantor
