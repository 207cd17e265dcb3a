#pragma once

#include <optional>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates which target a character has chosen. No kind of entity has this behaviour yet, since
/// in the arena characters attack whatever they aim at.
class TargetNetworkBehavior final : public DeclaredBehavior<TargetNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    using Self = TargetNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdTarget>{NetworkInvokeType::Command, "TARGET_COMMAND"},
                      NetworkCall<&Self::RpcTarget>{NetworkInvokeType::ClientRpc, "TARGET_RPC"}};
  }

  void FixedUpdate(float dt) override;

 private:
  void CmdTarget(InstanceId target) { pending_ = target; }
  void RpcTarget(InstanceId target) {
    if (IsRemote()) pending_ = target;
  }

  std::optional<InstanceId> pending_;
};

}  // namespace Vantor
