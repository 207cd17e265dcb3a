#pragma once

#include <optional>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Sends the server a player's requests to replace the active hero by another one.
/// `PlayerNetworkBehavior` sends the result to the clients.
class SwapNetworkBehavior final : public DeclaredBehavior<SwapNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    return std::tuple{
        NetworkCall<&SwapNetworkBehavior::CmdSwap>{NetworkInvokeType::Command, "SWAP_COMMAND"}};
  }

  void FixedUpdate(float dt) override;

 private:
  void CmdSwap(int32_t character_index) { desired_index_ = character_index; }

  std::optional<int> desired_index_;
};

}  // namespace Vantor
