#pragma once

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookNetworkBehavior;

/// Replicates the use of a character's ability. When a player uses the ability, the player's device
/// activates it immediately. The server then accepts or refuses the activation, and all devices
/// follow the server's decision.
class AbilityNetworkBehavior final : public DeclaredBehavior<AbilityNetworkBehavior> {
 public:
  /// The maximum number of seconds that the server waits until an activation is possible. Then it
  /// refuses the activation.
  static constexpr float ORDER_LIFETIME = 2;

  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&AbilityNetworkBehavior::CmdAbility>{NetworkInvokeType::Command,
                                                                       "ABILITY_COMMAND"},
                      NetworkCall<&AbilityNetworkBehavior::RpcAbility>{NetworkInvokeType::ClientRpc,
                                                                       "ABILITY_RPC"},
                      NetworkCall<&AbilityNetworkBehavior::RpcRefusal>{NetworkInvokeType::ClientRpc,
                                                                       "ABILITY_REFUSAL_RPC"}};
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
  /// Sent by the server to the clients when it has accepted an activation. `rng_count`: how many
  /// numbers the ability's random generator on the server has produced so far.
  void RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count);

  /// Sent by the server to the clients when it has refused an activation. The player's device then
  /// ends the ability's cooldown.
  void RpcRefusal(PackedUInt32 activate_version) { refused_version_ = activate_version; }

  void CarryOrder(float dt);

  LookNetworkBehavior* look_ = nullptr;
  PredictedRand rand_;
  uint32_t command_version_ = 0;
  /// The number of the activation that the server has refused; 0 if there is none.
  uint32_t refused_version_ = 0;
  /// For this many more seconds, a received activation is retried until it succeeds.
  float order_timer_ = 0;
};

}  // namespace Vantor
