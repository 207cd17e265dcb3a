#pragma once

#include <cstdint>
#include <optional>

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookNetworkBehavior;

/// Replicates the use of a character's ability. The player's device activates the ability
/// immediately. The other devices activate it when the server has accepted the activation.
class AbilityNetworkBehavior final : public DeclaredBehavior<AbilityNetworkBehavior> {
 public:
  /// A received activation that isn't possible yet is retried for at most this many seconds.
  static constexpr float ORDER_LIFETIME = 2;

  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&AbilityNetworkBehavior::CmdAbility>{NetworkInvokeType::Command,
                                                                       "ABILITY_COMMAND"},
                      NetworkCall<&AbilityNetworkBehavior::RpcAbility>{NetworkInvokeType::ClientRpc,
                                                                       "ABILITY_RPC"},
                      NetworkCall<&AbilityNetworkBehavior::RpcReady>{NetworkInvokeType::ClientRpc,
                                                                     "ABILITY_READY_RPC"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&AbilityNetworkBehavior::rand_}};
  }

  void Awake() override;
  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  /// Asks the server to activate the ability. `activate_version`: a number that the player's device
  /// gives this activation. The server's answer contains the same number.
  void CmdAbility(PackedUInt32 activate_version);
  /// Informs the clients that the server has activated the ability. `rng_count`: how many numbers
  /// the ability's random generator on the server has produced so far.
  void RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count);
  /// Sent by the server to the clients when the ability can be activated again: after its cooldown,
  /// or when the server has refused an activation. The player's device then ends the cooldown,
  /// unless it has already activated the ability again.
  void RpcReady(PackedUInt32 activate_version) { ready_version_ = activate_version; }

  void CarryOutOrder(float dt);

  LookNetworkBehavior* look_ = nullptr;
  PredictedRand rand_;
  uint32_t command_version_ = 0;
  /// The parameter of the last `RpcReady`, until the next simulation step has handled it.
  std::optional<uint32_t> ready_version_;
  /// On the server: whether the clients know that the ability is ready.
  bool is_ready_ = true;
  /// How many more seconds a received activation is retried; 0 or less if there is none.
  float order_timer_ = 0;
};

}  // namespace Vantor
