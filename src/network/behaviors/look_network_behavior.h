#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookSimComponent;

/// Replicates a character's aim. While the aim is changing, it is sent in messages that may get
/// lost. It is sent reliably when it has stopped changing. The player's device also sends it
/// reliably before an attack or ability.
class LookNetworkBehavior final : public DeclaredBehavior<LookNetworkBehavior> {
 public:
  /// When the aim hasn't changed for this many seconds, it is sent again reliably.
  static constexpr float REST_TIME = 0.2F;
  /// The maximum absolute value of an accepted aim's coordinates.
  static constexpr float MAX_COORDINATE = 100'000;

  static constexpr auto GetCalls() {
    using Self = LookNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdLook>{NetworkInvokeType::Command, "LOOK_COMMAND"},
                      NetworkCall<&Self::RpcLook>{NetworkInvokeType::ClientRpc, "LOOK_RPC"}};
  }

  /// Sends the player's current aim to the server, in a message that can't get lost. Call this
  /// before sending an order that depends on the aim, such as an attack.
  void SendNow() { Send(Channels::DefaultReliable); }
  void OnStartServer() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdLook(Vector3 eye_offset, Vector3 point_of_interest);
  void RpcLook(Vector3 eye_offset, Vector3 point_of_interest);
  void Keep(const Vector3& eye_offset, const Vector3& point_of_interest);
  void Send(Channels channel);

  /// The maximum distance of the camera above or beside the hero. The camera may be farther behind
  /// the hero.
  float eye_reach_ = 0;
  Vector3 eye_offset_;
  Vector3 point_of_interest_;
  bool has_received_ = false;
  /// Seconds until an unchanged aim is sent again reliably. 0 or less if nothing must be sent.
  float rest_timer_ = 0;
};

}  // namespace Vantor
