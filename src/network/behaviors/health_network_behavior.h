#pragma once

#include <limits>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Tells clients how much health an entity has; there nothing else takes or gives any.
class HealthNetworkBehavior final : public DeclaredBehavior<HealthNetworkBehavior> {
 public:
  static constexpr uint32_t HEALTH_DIRTY_BIT = 1;
  /// The health of a copy that has just come: at 0 the character would be dead there until the
  /// server's word comes. No blow leaves so little.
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
