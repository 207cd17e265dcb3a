#include "entities/movement/movement_sim_component.h"

#include "entities/entity.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "platform/math/numbers.h"

namespace Vantor {

void MovementSimComponent::StartMovingTo(const Vector3& start, const Vector3& destination,
                                         float halt_time) {
  destination_arrived_buffer_ = 0;
  destinations_.clear();
  if (leg_.Set(start, destination, total_speed_) || halt_time > 0) Depart(halt_time);
}

void MovementSimComponent::StartFollowingPath(const Vector3& start,
                                              std::span<const Vector3> destinations,
                                              float halt_time) {
  if (destinations.empty()) {
    StartFollowingPath(start, start, {}, halt_time);
  } else {
    StartFollowingPath(start, destinations.back(), destinations.first(destinations.size() - 1),
                       halt_time);
  }
}

void MovementSimComponent::StartFollowingPath(const Vector3& start,
                                              const Vector3& first_destination,
                                              std::span<const Vector3> destinations,
                                              float halt_time) {
  destination_arrived_buffer_ = 0;
  destinations_.assign(destinations.begin(), destinations.end());
  leg_.Set(start, first_destination, total_speed_);
  if (PassDestinationsAt(start)) Depart(halt_time);
}

void MovementSimComponent::StopMoving(const Vector3& location) {
  destination_arrived_buffer_ = 0;
  destinations_.clear();
  if (!leg_.Set(location, location, total_speed_)) return;
  Depart(0);
  SendEvent(EventId::MovementStopped);
}

void MovementSimComponent::SyncWith(const Vector3& start, const MovementSimComponent& other) {
  leg_.Set(start, other.leg_.GetDestination(), total_speed_);
  if (!other.destinations_.empty()) destinations_ = other.destinations_;
}

void MovementSimComponent::SyncWith(const Vector3& start, const Vector3& destination,
                                    std::span<const Vector3> destinations, float percent_complete) {
  const int waypoints = CountWaypoints();
  leg_.Resume(start, destination, percent_complete, total_speed_);
  GetAttachedEntity()->Get<LocationSimComponent>()->MoveTo(leg_.GetPosition());
  halt_timer_ = 0;
  // The peer's replica may have passed more waypoints than this one has reported, or fewer.
  destinations_.assign(destinations.begin(), destinations.end());
  destination_arrived_buffer_ += CountWaypoints() - waypoints;
  while (destination_arrived_buffer_ < 0) {
    destination_arrived_buffer_++;
    if (!SendMovementDestinationArrivedEvent()) return;
  }
  if (PassDestinationsAt(start)) version_++;
}

Vector3 MovementSimComponent::UpdatePosition(uint32_t dt) {
  leg_.AddTime(static_cast<float>(dt));
  while (leg_.IsTimeOver()) {
    const bool was_enroute = leg_.IsEnroute();
    const Vector3 waypoint = leg_.GetDestination();
    const bool is_finished = destinations_.empty();
    const Vector3 next = is_finished ? waypoint : TakeNextWaypoint(destinations_);
    leg_.Set(waypoint, next, total_speed_);
    leg_.RestartTime();
    if (was_enroute) {
      const bool is_same_order = SendMovementDestinationArrivedEvent();
      if (!is_same_order || !IsEnabled() || total_speed_ <= 0) return GetPosition();
    }
    if (is_finished) return waypoint;
  }
  leg_.UpdatePercentComplete();
  return GetPosition();
}

void MovementSimComponent::SetBaseSpeed(float speed) {
  base_speed_ = speed;
  UpdateTotalSpeed(GetBaseThousandths());
}

int MovementSimComponent::GetBaseThousandths() const {
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(base_speed_ * 1000)));
}

void MovementSimComponent::UpdateTotalSpeed(int thousandths) {
  total_speed_ = static_cast<float>(thousandths) / 1000;
  if (leg_.IsEnroute()) leg_.SetSpeed(total_speed_);
}

void MovementSimComponent::OnDetached(Entity& entity) {
  EnableDisableComponent::OnDetached(entity);
  version_ = 0;
  destinations_.clear();
  leg_.Reset();
  base_speed_ = total_speed_ = 0;
  destination_arrived_buffer_ = 0;
  halt_timer_ = 0;
}

bool MovementSimComponent::PassDestinationsAt(const Vector3& start) {
  while (!destinations_.empty() && !leg_.IsEnroute()) {
    leg_.Set(start, TakeNextWaypoint(destinations_), total_speed_);
    if (!SendMovementDestinationArrivedEvent()) return false;
  }
  return true;
}

void MovementSimComponent::Depart(float halt_time) {
  halt_timer_ = halt_time;
  version_++;
}

bool MovementSimComponent::SendMovementDestinationArrivedEvent() {
  if (destination_arrived_buffer_ > 0) {
    destination_arrived_buffer_--;
    return true;
  }
  const Presence presence(*this);
  const int version = version_;
  SendEvent(EventId::MovementDestinationReached);
  return presence && version == version_;
}

void MovementSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(version_, destinations_, leg_, base_speed_, total_speed_, destination_arrived_buffer_,
           halt_timer_);
}

}  // namespace Vantor
