#pragma once

#include <limits>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Sends an entity's current health to the clients.
class HealthNetworkBehavior final : public DeclaredBehavior<HealthNetworkBehavior> {
 public:
  static constexpr uint32_t HEALTH_DIRTY_BIT = 1;
  /// The value of `health_` until the entity's health is known. It is lower than any real health. 0
  /// can't be used, since it would mean that the entity is dead.
  static constexpr int32_t UNKNOWN = std::numeric_limits<int32_t>::min();

  static constexpr auto GetFields() {
    return std::tuple{SyncField{&HealthNetworkBehavior::health_, HEALTH_DIRTY_BIT}};
  }

  void OnStartServer() override { FixedUpdate(0); }
  void FixedUpdate(float dt) override;

 private:
  int32_t health_ = UNKNOWN;
};

}  // namespace Vantor
