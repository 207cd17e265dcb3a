#pragma once

#include <optional>

#include "core/time/time_observers.h"
#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/math/vector.h"

namespace Vantor {

/// When the player's character leaps at an enemy, the main camera follows for part of the way.
class MeleeCameraController final : private IViewFrameTimeObserver {
 public:
  MeleeCameraController();
  MeleeCameraController(const MeleeCameraController&) = delete;
  MeleeCameraController& operator=(const MeleeCameraController&) = delete;
  ~MeleeCameraController();

  bool IsInControl() const { return leap_.has_value(); }

 private:
  struct Leap {
    EntityHandle Attacker;
    Vector3 InitialEye;
    Vector3 InitialPoi;
    /// From the attacker to the camera.
    Vector3 Offset;
    float MoveTimer = 0;
    /// The camera's `GetTakeCount` when the leap took control.
    int CameraTake = 0;
  };

  void OnViewFrameTime(float dt) override;
  void OnMeleeStarted(Entity& attacker);
  void End();

  /// How much of the leap's distance the camera moves: 0.5 is half of it.
  float destination_part_;
  float look_at_up_offset_;
  float poi_ease_time_;
  std::optional<Leap> leap_;
  EventObservers events_;
};

}  // namespace Vantor
