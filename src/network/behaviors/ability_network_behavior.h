#pragma once

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookNetworkBehavior;

/// The special move of a character. A device starts its player's at once; the server decides
/// whether it may, and the other devices follow that.
class AbilityNetworkBehavior final : public DeclaredBehavior<AbilityNetworkBehavior> {
 public:
  /// How long an order waits for the end of the server's cooldown, or of the hero's way, in
  /// seconds.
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
  /// The player wants it. The version is his device's, and comes back to it.
  void CmdAbility(PackedUInt32 activate_version);
  /// The ability has begun; `rng_count`: how many numbers the server's generator had given by then.
  void RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count);

  /// The ability could not begin, so it is ready again.
  void RpcRefusal(PackedUInt32 activate_version) { refused_version_ = activate_version; }

  void CarryOrder(float dt);

  LookNetworkBehavior* look_ = nullptr;
  PredictedRand rand_;
  uint32_t command_version_ = 0;
  /// 0 for none.
  uint32_t refused_version_ = 0;
  /// Seconds for which the pending order is still tried.
  float order_timer_ = 0;
};

}  // namespace Vantor
