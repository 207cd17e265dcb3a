#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "entities/enable_disable_component.h"
#include "entities/movement/leg.h"

namespace Vantor {

/// Moves a body along straight legs from waypoint to waypoint. Lists of waypoints are in reverse:
/// the next one stands last. Times are in milliseconds, speeds in units per second.
class MovementSimComponent final
    : public EnableDisableComponent<MovementSimComponent, EventId::MovementEnabledOrDisabled> {
 public:
  // Orders. `halt_time`: how long the body waits before it sets out.

  void StartMovingTo(const Vector3& start, const Vector3& destination, float halt_time = 0);
  /// `destinations`: the last one first. Waypoints at the start itself are passed at once.
  void StartFollowingPath(const Vector3& start, std::span<const Vector3> destinations,
                          float halt_time = 0);
  void StartFollowingPath(const Vector3& start, const Vector3& first_destination,
                          std::span<const Vector3> destinations, float halt_time = 0);
  void StopMoving(const Vector3& location);

  /// Continues the path of the hero that this one replaces, from `start`.
  void SyncWith(const Vector3& start, const MovementSimComponent& other);
  /// Takes over the movement of the same body on a peer. Each waypoint is still reported only once.
  void SyncWith(const Vector3& start, const Vector3& destination,
                std::span<const Vector3> destinations, float percent_complete);

  /// Runs one step, and returns the new ground position. At a waypoint the body stops for the rest
  /// of the step.
  Vector3 UpdatePosition(uint32_t dt);
  Vector3 GetPosition() const { return leg_.GetPosition(); }

  float GetBaseSpeed() const { return base_speed_; }
  /// Also sets the total speed, which buffs may change afterwards.
  void SetBaseSpeed(float speed);
  float GetTotalSpeed() const { return total_speed_; }

  // Buffs compute in whole thousandths: they read the base speed, and set the total speed.

  int GetBaseThousandths() const;
  void UpdateTotalSpeed(int thousandths);

  /// Grows with orders that may have changed the movement.
  int GetVersion() const { return version_; }
  const std::vector<Vector3>& GetDestinations() const { return destinations_; }
  const Leg& GetLeg() const { return leg_; }
  /// Also true while movement is disabled.
  bool IsEnrouteToDestination() const { return leg_.IsEnroute(); }
  bool IsMoving() const { return leg_.IsEnroute() && IsEnabled() && total_speed_ > 0; }

  float GetHaltTimer() const { return halt_timer_; }
  void SetHaltTimer(float milliseconds) { halt_timer_ = milliseconds; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  /// The number of waypoints that are still to be reached.
  int CountWaypoints() const {
    return static_cast<int>(destinations_.size()) + (leg_.IsEnroute() ? 1 : 0);
  }
  /// Reports the next waypoints as reached if they lie at `start`, except for the path's last one.
  /// False if an observer has given a new order or detached the component.
  bool PassDestinationsAt(const Vector3& start);
  void Depart(float halt_time);
  /// False if an observer has given a new order or detached the component.
  bool SendMovementDestinationArrivedEvent();

  int version_ = 0;
  std::vector<Vector3> destinations_;
  Leg leg_{1000};
  float base_speed_ = 0;
  float total_speed_ = 0;
  /// How many of the next arrivals have already been reported.
  int destination_arrived_buffer_ = 0;
  float halt_timer_ = 0;
};

}  // namespace Vantor
