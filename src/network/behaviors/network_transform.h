#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Where something is that does not walk by itself: clients put it where the server has it.
class NetworkTransform final : public DeclaredBehavior<NetworkTransform> {
 public:
  static constexpr uint32_t TRANSFORM_DIRTY_BIT = 1;
  /// Smaller changes are not sent: in units, and degrees.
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
