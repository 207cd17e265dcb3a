#pragma once

#include <optional>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates a character's chosen target. No kind of entity has it yet, since in the arena the
/// target follows from the aim.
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
