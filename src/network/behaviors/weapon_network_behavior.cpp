#include "network/behaviors/weapon_network_behavior.h"

#include "combat/weapons/weapon_sim_component.h"
#include "network/behaviors/look_network_behavior.h"
#include "network/behaviors/player_orders.h"
#include "network/behaviors/stance_network_behavior.h"
#include "network/replication/network_component.h"

namespace Vantor {

void WeaponNetworkBehavior::Awake() {
  const auto& network = *GetEntity().Get<NetworkComponent>();
  stance_ = network.GetBehavior<StanceNetworkBehavior>();
  look_ = network.GetBehavior<LookNetworkBehavior>();
  if (const auto* weapon = GetEntity().Get<WeaponSimComponent>()) rand_.Track(weapon->GetRng());
}

void WeaponNetworkBehavior::Update() {
  if (!IsLocalPlayer()) return;
  for (const auto& change : watch_.Look(GetEntity())) Tell(change);
}

void WeaponNetworkBehavior::FixedUpdate(float dt) {
  idle_timer_ -= dt;
  if (!IsRemote() && CharacterUtils::IsCharacterActive(GetEntity())) stance_->TellAtRest(dt);
  if (IsLocalPlayer()) return;
  if (IsServer() && !PlayerOrders::CanAct(GetEntity())) stance_->Orders.Clear();
  if (PlayerOrders::IsTime(GetEntity(), IsServer())) stance_->Orders.Execute(GetEntity(), dt);
  if (!IsServer()) return;
  for (const auto& change : watch_.Look(GetEntity())) Tell(change);
}

void WeaponNetworkBehavior::Tell(const CombatOrderWatch::Change& change) {
  if (change.Order == CombatOrder::Release) {
    if (IsServer()) return Call<&WeaponNetworkBehavior::RpcRelease>(change.Version);
    return Call<&WeaponNetworkBehavior::CmdRelease>(change.Version);
  }
  if (change.Order != CombatOrder::Attack) return stance_->Tell(change);
  stance_->OnAttackTold();
  if (IsServer()) {
    return Call<&WeaponNetworkBehavior::RpcAttack>(command_version_, change.Count,
                                                   rand_.GetCount());
  }
  if (idle_timer_ <= 0) rand_.NoteCommand(change.Version);
  idle_timer_ = WEAPON_IDLE_TIME;
  if (look_) look_->TellNow();
  Call<&WeaponNetworkBehavior::CmdAttack>(change.Version, change.Count);
}

void WeaponNetworkBehavior::CmdAttack(PackedUInt32 version, PackedUInt32 count) {
  command_version_ = version;
  stance_->Orders.Add(CombatOrder::Attack, count);
}

void WeaponNetworkBehavior::RpcAttack(PackedUInt32 version, PackedUInt32 count,
                                      PackedUInt32 rng_count) {
  if (IsLocalPlayer()) return rand_.Confirm(version, rng_count);
  if (idle_timer_ < 0) {
    idle_timer_ = WEAPON_IDLE_TIME;
    rand_.Follow(rng_count);
  }
  stance_->Orders.Add(CombatOrder::Attack, count);
}

void WeaponNetworkBehavior::CmdRelease(PackedUInt32) { stance_->Orders.Add(CombatOrder::Release); }

void WeaponNetworkBehavior::RpcRelease(PackedUInt32) {
  if (IsRemote()) stance_->Orders.Add(CombatOrder::Release);
}

}  // namespace Vantor
