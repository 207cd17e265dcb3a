#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Tells clients how much health an entity has; there it cannot change otherwise.
class HealthNetworkBehavior final : public DeclaredBehavior<HealthNetworkBehavior> {
 public:
  static constexpr uint32_t HEALTH_DIRTY_BIT = 1;
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&HealthNetworkBehavior::health_, HEALTH_DIRTY_BIT}};
  }

  void OnStartServer() override { FixedUpdate(0); }
  void FixedUpdate(float dt) override;

 private:
  int32_t health_ = 0;
};

}  // namespace Vantor
