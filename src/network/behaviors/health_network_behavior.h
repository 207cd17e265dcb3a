#pragma once

#include <limits>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Tells clients how much health an entity has; there nothing else takes or gives any.
class HealthNetworkBehavior final : public DeclaredBehavior<HealthNetworkBehavior> {
 public:
  static constexpr uint32_t HEALTH_DIRTY_BIT = 1;
  /// Until the server's first update. Not 0, which would mean dead, and below anything that damage
  /// can leave.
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
