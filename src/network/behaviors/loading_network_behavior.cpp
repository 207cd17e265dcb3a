#include "network/behaviors/loading_network_behavior.h"

#include <utility>

#include "match/loading_sim.h"

namespace Vantor {

void LoadingNetworkBehavior::FixedUpdate(float) {
  auto* loading = GetEntity().Get<LoadingSimComponent>();
  if (!loading) return;
  if (const auto progress = std::exchange(received_progress_, std::nullopt)) {
    loading->SetCurrentProgress(*progress);
  }
  if (!HasNewVersion(*loading)) return;
  if (IsServer()) {
    Call<&LoadingNetworkBehavior::RpcLoading>(loading->GetCurrentProgress());
  } else {
    Call<&LoadingNetworkBehavior::CmdLoading>(loading->GetCurrentProgress());
  }
}

void LoadingNetworkBehavior::RpcLoading(int32_t progress) {
  if (!IsLocalPlayer()) received_progress_ = progress;
}

}  // namespace Vantor
