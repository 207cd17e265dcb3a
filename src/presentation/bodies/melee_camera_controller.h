#pragma once

#include <optional>

#include "core/time/time_observers.h"
#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/math/vector.h"

namespace Vantor {

/// When the player's character leaps at an enemy, moves the main camera part of the way along.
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
    /// See `ScriptableCamera::GetTakeCount`.
    int CameraTake = 0;
  };

  void OnViewFrameTime(float dt) override;
  void OnMeleeStarted(Entity& attacker);
  void End();

  /// The share of the path that the camera travels.
  float destination_part_;
  float look_at_up_offset_;
  float poi_ease_time_;
  std::optional<Leap> leap_;
  EventObservers events_;
};

}  // namespace Vantor
