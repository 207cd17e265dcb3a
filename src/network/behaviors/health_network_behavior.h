#pragma once

#include <limits>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Tells clients how much health an entity has; there it cannot change otherwise.
class HealthNetworkBehavior final : public DeclaredBehavior<HealthNetworkBehavior> {
 public:
  static constexpr uint32_t HEALTH_DIRTY_BIT = 1;
  /// Of somebody who has just come. Without it he would be dead for his peers until they hear more.
  /// No blow leaves so little.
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
