#pragma once

#include <vector>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates the position at which a stun stops a running character. Otherwise the character could
/// stop at slightly different positions on server and clients.
class DisableNetworkBehavior final : public DeclaredBehavior<DisableNetworkBehavior> {
 public:
  static constexpr uint32_t MOVEMENT_DISABLE_DIRTY_BIT = 1;
  static constexpr auto GetFields() {
    return std::tuple{
        SyncField{&DisableNetworkBehavior::state_, MOVEMENT_DISABLE_DIRTY_BIT, false}};
  }

  void FixedUpdate(float dt) override;

 private:
  struct State {
    bool IsMovementIncapacitated = true;
    // The character's path when the stun began or ended.
    Vector3 Start;
    Vector3 Destination;
    std::vector<Vector3> Destinations;
    float PercentComplete = 0;
    PackedUInt32 TargetEndpointIndex;

    static constexpr std::tuple WIRE_FIELDS{&State::IsMovementIncapacitated,
                                            &State::Start,
                                            &State::Destination,
                                            &State::Destinations,
                                            &State::PercentComplete,
                                            &State::TargetEndpointIndex};
  };

  void Capture(bool is_incapacitated);

  State state_;
  bool is_pending_ = false;
};

}  // namespace Vantor
