#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates the position and rotation of an entity that doesn't walk. Clients set them to the
/// server's values.
class NetworkTransform final : public DeclaredBehavior<NetworkTransform> {
 public:
  static constexpr uint32_t TRANSFORM_DIRTY_BIT = 1;
  /// Changes that are smaller than this aren't sent. The limit applies to positions, in units, and
  /// to angles, in degrees.
  static constexpr float MOVEMENT_THRESHOLD = 0.001F;

  static constexpr auto GetFields() {
    return std::tuple{SyncField{&NetworkTransform::position_, TRANSFORM_DIRTY_BIT},
                      SyncField{&NetworkTransform::angles_, TRANSFORM_DIRTY_BIT}};
  }
  Channels GetNetworkChannel() const override { return Channels::DefaultUnreliable; }

  void OnStartServer() override { FixedUpdate(0); }
  void FixedUpdate(float dt) override;

 private:
  Vector3 position_;
  Vector3 angles_;
};

}  // namespace Vantor
