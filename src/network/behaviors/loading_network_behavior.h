#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Informs the server and the other players how far a player's device has loaded the battle.
class LoadingNetworkBehavior final : public DeclaredBehavior<LoadingNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    using Self = LoadingNetworkBehavior;
    using enum NetworkInvokeType;
    return std::tuple{NetworkCall<&Self::CmdLoading>{Command, "LOADING_COMMAND"},
                      NetworkCall<&Self::RpcLoading>{ClientRpc, "LOADING_RPC"}};
  }

  void FixedUpdate(float dt) override;

 private:
  void CmdLoading(int32_t progress) { received_progress_ = progress; }
  void RpcLoading(int32_t progress);

  std::optional<int32_t> received_progress_;
};

}  // namespace Vantor
