#pragma once

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates melee attacks that a player begins on his device. No kind of entity has this
/// behaviour yet, since players can't start melee attacks directly.
class MeleeAttackNetworkBehavior final : public DeclaredBehavior<MeleeAttackNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    using Self = MeleeAttackNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdMelee>{NetworkInvokeType::Command, "MELEE_COMMAND"},
                      NetworkCall<&Self::RpcMelee>{NetworkInvokeType::ClientRpc, "MELEE_RPC"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&MeleeAttackNetworkBehavior::damage_rand_}};
  }

  void Awake() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdMelee(PackedUInt32 version);
  void RpcMelee(PackedUInt32 version, PackedUInt32 damage_rng_count);

  PredictedRand damage_rand_;
  bool is_wanted_ = false;
  uint32_t command_version_ = 0;
};

}  // namespace Vantor
