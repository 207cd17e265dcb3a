/*
 * A fixed update first applies a received target, then sends the character's own new one, from the
 * server to the clients or from the player's device to the server. Targets travel as network ids,
 * which the receiver looks up among its own objects.
 */
#include "network/behaviors/target_network_behavior.h"

#include <utility>

#include "combat/weapons/target_sim_component.h"
#include "network/replication/network_component.h"

namespace Vantor {

void TargetNetworkBehavior::FixedUpdate(float) {
  auto* component = GetEntity().Get<TargetSimComponent>();
  if (!component || !(IsServer() || IsClient())) return;
  if (pending_) {
    // Emptying `pending_` applies a target once; if several arrived since the last update, the
    // last one counts.
    const InstanceId id = *std::exchange(pending_, std::nullopt);
    component->SetTarget(IsServer() ? GetIdentity().GetServer()->FindLocalObject(id)
                                    : GetIdentity().GetClient()->FindLocalObject(id));
  }
  if (IsRemote() || !HasNewVersion(*component)) return;
  const NetworkIdentity* target = NetworkComponent::FindIdentity(component->GetTarget());
  const InstanceId id = target ? target->NetId : InstanceId();
  if (IsServer()) {
    Call<&TargetNetworkBehavior::RpcTarget>(id);
  } else {
    Call<&TargetNetworkBehavior::CmdTarget>(id);
  }
}

}  // namespace Vantor
