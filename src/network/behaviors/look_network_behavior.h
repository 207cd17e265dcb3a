#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookSimComponent;

/// Where a character aims. That changes all the time and so may get lost; what counts is sent
/// reliably: the aim of a shot, and one at which the character stays.
class LookNetworkBehavior final : public DeclaredBehavior<LookNetworkBehavior> {
 public:
  /// An aim that has not moved for so long, in seconds, is sent again.
  static constexpr float REST_TIME = 0.2F;
  /// Nothing to aim at is farther from the middle of a map.
  static constexpr float MAX_COORDINATE = 100'000;

  static constexpr auto GetCalls() {
    using Self = LookNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdLook>{NetworkInvokeType::Command, "LOOK_COMMAND"},
                      NetworkCall<&Self::RpcLook>{NetworkInvokeType::ClientRpc, "LOOK_RPC"}};
  }

  /// Sends the device's aim at once, before an order that depends on it.
  void TellNow() { Tell(Channels::DefaultReliable); }
  void OnStartServer() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdLook(Vector3 eye_offset, Vector3 point_of_interest);
  void RpcLook(Vector3 eye_offset, Vector3 point_of_interest);
  void Keep(const Vector3& eye_offset, const Vector3& point_of_interest);
  void Tell(Channels channel);

  /// The farthest that an eye may be above and beside its hero.
  float eye_reach_ = 0;
  Vector3 eye_offset_;
  Vector3 point_of_interest_;
  bool has_come_ = false;
  /// Seconds until the aim counts as resting; 0 once that was sent.
  float rest_timer_ = 0;
};

}  // namespace Vantor
