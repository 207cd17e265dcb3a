#pragma once

#include <vector>

#include "entities/component_base.h"
#include "entities/movement/leg.h"

namespace Vantor {

class LocationViewComponent;
class MovementSimComponent;

/// Moves a body on the screen in each frame: along the simulation's path, but beginning where the
/// body is shown. Times are in seconds.
class MovementViewComponent final : public CustomComponent<MovementViewComponent> {
 public:
  /// Runs one frame: takes over new orders, then moves `location`.
  void Update(const MovementSimComponent& sim, LocationViewComponent& location, float dt);
  void StartMovingTo(const Vector3& start, const Vector3& destination) {
    leg_.Set(start, destination, speed_);
  }
  /// Sets the waypoints after the present leg, the next one last.
  void CopyDestinations(const std::vector<Vector3>& destinations) { destinations_ = destinations; }
  void StopMoving(const Vector3& location);
  const Leg& GetLeg() const { return leg_; }
  /// False while movement is disabled, but true while the body still waits before it sets out.
  bool IsMoving(const MovementSimComponent& sim) const;

 private:
  void OnDetached(Entity& entity) override;

  void DetectChange(const MovementSimComponent& sim, LocationViewComponent& location);
  Vector3 UpdatePosition(float dt);

  std::vector<Vector3> destinations_;
  Leg leg_{1};
  float speed_ = 0;
  int last_sim_version_ = 0;
  float halt_timer_ = 0;
};

/// Unused: `AutomationMovementViewSystem` moves bodies without this component.
class AutomationMovementViewComponent final
    : public CustomComponent<AutomationMovementViewComponent> {};

}  // namespace Vantor
