#include "network/behaviors/ability_network_behavior.h"

#include <utility>

#include "combat/abilities/ability_sim_component.h"
#include "network/behaviors/look_network_behavior.h"
#include "network/behaviors/player_orders.h"
#include "network/replication/network_component.h"

namespace Vantor {

void AbilityNetworkBehavior::Awake() {
  look_ = GetEntity().Get<NetworkComponent>()->GetBehavior<LookNetworkBehavior>();
  if (const auto* ability = GetEntity().Get<AbilitySimComponent>()) rand_.Track(ability->GetRng());
}

bool AbilityNetworkBehavior::HasNewVersion() {
  const int version = GetEntity().Get<AbilitySimComponent>()->GetVersion();
  return std::exchange(last_sim_version_, version) != version;
}

void AbilityNetworkBehavior::Update() {
  if (!IsLocalPlayer() || !GetEntity().Has<AbilitySimComponent>() || !HasNewVersion()) return;
  const auto version = static_cast<uint32_t>(last_sim_version_);
  rand_.NoteCommand(version);
  if (look_) look_->TellNow();
  Call<&AbilityNetworkBehavior::CmdAbility>(version);
}

void AbilityNetworkBehavior::FixedUpdate(float dt) {
  if (IsLocalPlayer() || !GetEntity().Has<AbilitySimComponent>()) return;
  if (IsServer() && !PlayerOrders::CanAct(GetEntity())) order_timer_ = 0;
  if (order_timer_ > 0 && PlayerOrders::IsTime(GetEntity(), IsServer())) {
    order_timer_ -= dt;
    const EntityHandle handle(&GetEntity());
    if (GetEntity().Get<AbilitySimComponent>()->TryActivateAbility()) order_timer_ = 0;
    if (!handle.Find<AbilitySimComponent>()) return;
  }
  if (IsServer() && HasNewVersion()) {
    Call<&AbilityNetworkBehavior::RpcAbility>(command_version_, rand_.GetCount());
  }
}

void AbilityNetworkBehavior::CmdAbility(PackedUInt32 activate_version) {
  command_version_ = activate_version;
  order_timer_ = ORDER_LIFETIME;
}

void AbilityNetworkBehavior::RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count) {
  if (IsLocalPlayer()) return rand_.Confirm(activate_version, rng_count);
  rand_.Follow(rng_count);
  order_timer_ = ORDER_LIFETIME;
}

}  // namespace Vantor
