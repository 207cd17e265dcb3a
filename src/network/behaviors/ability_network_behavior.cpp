#include "network/behaviors/ability_network_behavior.h"

#include <utility>

#include "combat/abilities/ability_sim_component.h"
#include "combat/player_orders.h"
#include "entities/characters/character_component.h"
#include "network/behaviors/look_network_behavior.h"
#include "network/replication/network_component.h"

namespace Vantor {

void AbilityNetworkBehavior::Awake() {
  look_ = GetEntity().Get<NetworkComponent>()->GetBehavior<LookNetworkBehavior>();
  if (const auto* ability = GetEntity().Get<AbilitySimComponent>()) rand_.Track(ability->GetRng());
}

void AbilityNetworkBehavior::Update() {
  auto* ability = GetEntity().Get<AbilitySimComponent>();
  const bool is_benched = !GetEntity().Is(&CharacterComponent::IsActive);
  if (!ability || !(IsLocalPlayer() || is_benched) || !HasNewVersion(*ability)) return;
  // The hero has used his ability after a swap that the server has refused. The use isn't sent, so
  // the cooldown ends. Opponents' cooldowns may also be ended here, but only matter on the server.
  if (!IsLocalPlayer()) return ability->SetCooldown(0);
  const auto version = static_cast<uint32_t>(ability->GetVersion());
  rand_.NoteCommand(version);
  if (look_) look_->SendNow();
  Call<&AbilityNetworkBehavior::CmdAbility>(version);
}

void AbilityNetworkBehavior::FixedUpdate(float dt) {
  auto* ability = GetEntity().Get<AbilitySimComponent>();
  if (!ability) return;
  const auto ready = std::exchange(ready_version_, std::nullopt);
  if (ready && *ready == static_cast<uint32_t>(ability->GetVersion())) ability->SetCooldown(0);
  if (IsLocalPlayer()) return;
  if (order_timer_ > 0 && PlayerOrders::CanApplyYet(GetEntity(), IsServer())) CarryOutOrder(dt);
  ability = GetEntity().Get<AbilitySimComponent>();
  if (!ability || !IsServer()) return;
  if (HasNewVersion(*ability)) {
    Call<&AbilityNetworkBehavior::RpcAbility>(command_version_, rand_.GetCount());
  }
  const bool is_ready = order_timer_ <= 0 && !ability->IsInCooldown();
  if (!std::exchange(is_ready_, is_ready) && is_ready) {
    Call<&AbilityNetworkBehavior::RpcReady>(command_version_);
  }
}

void AbilityNetworkBehavior::CarryOutOrder(float dt) {
  order_timer_ -= dt;
  auto& ability = *GetEntity().Get<AbilitySimComponent>();
  // The server has activated the ability, even if its cooldown hasn't ended on this client yet.
  if (!IsServer()) ability.SetCooldown(0);
  if (PlayerOrders::IsAllowed(GetEntity(), HeroOrder::UseAbility) && ability.TryActivateAbility()) {
    order_timer_ = 0;
    return;
  }
  const bool can_act = PlayerOrders::CanAct(GetEntity());
  if (!IsServer() || (can_act && order_timer_ > 0)) return;
  order_timer_ = 0;
  // Only activations during the cooldown are logged. Others can fail for harmless reasons, for
  // instance because the target has just died.
  if (can_act && ability.IsInCooldown()) LogRefusal("an ability");
}

void AbilityNetworkBehavior::CmdAbility(PackedUInt32 activate_version) {
  command_version_ = activate_version;
  order_timer_ = ORDER_LIFETIME;
  is_ready_ = false;
}

void AbilityNetworkBehavior::RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count) {
  if (IsLocalPlayer()) return rand_.Confirm(activate_version, rng_count);
  rand_.Follow(rng_count);
  order_timer_ = ORDER_LIFETIME;
}

}  // namespace Vantor
