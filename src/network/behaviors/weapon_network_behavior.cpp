/*
 * New entries in the character's order log become network calls, and received orders are queued in
 * `StanceNetworkBehavior`, which holds attacks, releases and stances together so that they keep
 * their order. The player's device sends in `Update` and leaves before the queue is executed; the
 * server executes the queue first and sends afterwards. The weapon's random generator is corrected
 * after a pause in the attacks, not for every attack.
 */
#include "network/behaviors/weapon_network_behavior.h"

#include <utility>

#include "combat/player_orders.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/movement/stance_sim_component.h"
#include "network/behaviors/look_network_behavior.h"
#include "network/behaviors/stance_network_behavior.h"
#include "network/replication/network_component.h"

namespace Vantor {

// The stance behavior is required, since it is used without a check. The look behavior and the
// weapon may be absent.
void WeaponNetworkBehavior::Awake() {
  const auto& network = *GetEntity().Get<NetworkComponent>();
  stance_ = network.GetBehavior<StanceNetworkBehavior>();
  look_ = network.GetBehavior<LookNetworkBehavior>();
  if (const auto* weapon = GetEntity().Get<WeaponSimComponent>()) rand_.Track(weapon->GetRng());
}

void WeaponNetworkBehavior::Update() {
  if (IsLocalPlayer()) SendOrders();
}

void WeaponNetworkBehavior::FixedUpdate(float dt) {
  idle_timer_ -= dt;
  if (!IsRemote() && GetEntity().Is(&CharacterComponent::IsActive)) stance_->SendAtRest(dt);
  ShareOverheating();
  if (IsLocalPlayer()) return;
  // Orders that arrive while the character can't act are dropped, so they don't run later.
  if (IsServer() && !PlayerOrders::CanAct(GetEntity())) stance_->Orders.Clear();
  if (PlayerOrders::CanApplyYet(GetEntity(), IsServer()) &&
      !stance_->Orders.Execute(GetEntity(), dt)) {
    LogRefusal("an attack");
  }
  // Comes after `Execute`, so that anything it has just logged is sent in the same update.
  if (IsServer()) SendOrders();
}

void WeaponNetworkBehavior::SendOrders() {
  auto* stance = GetEntity().Get<StanceSimComponent>();
  if (!stance) return;
  uint32_t attacks = 0;
  int attack_version = 0;
  const auto send_attacks = [&] {
    if (attacks > 0) SendAttacks(static_cast<uint32_t>(attack_version), std::exchange(attacks, 0));
  };
  // Consecutive attacks are merged into one call with the version of the last. Attack, attack,
  // release, attack becomes a call for 2 attacks, a release and a call for 1 attack.
  stance->GetOrders().ReadNew(sent_orders_, [&](const CombatOrderLog::Entry& entry) {
    if (entry.Order == CombatOrder::Attack) {
      attacks++;
      attack_version = entry.Version;
      return;
    }
    send_attacks();
    const auto version = static_cast<uint32_t>(entry.Version);
    const auto yield = static_cast<uint32_t>(entry.Yield);
    if (entry.Order != CombatOrder::Release) {
      stance_->Send(entry.Order, version);
    } else if (IsServer()) {
      Call<&WeaponNetworkBehavior::RpcRelease>(version, yield);
    } else {
      Call<&WeaponNetworkBehavior::CmdRelease>(version, yield);
    }
  });
  // Attacks at the end of the log have no later entry that would send them.
  send_attacks();
}

void WeaponNetworkBehavior::SendAttacks(uint32_t version, uint32_t count) {
  stance_->OnAttackSent();
  if (IsServer()) {
    // The answer carries the version of the player's command, not of the server's log entry,
    // because `Confirm` compares it with the noted command.
    return Call<&WeaponNetworkBehavior::RpcAttack>(command_version_, count, rand_.GetCount());
  }
  // Only the first attack after a pause is noted. Answers to later commands carry other versions,
  // so `Confirm` ignores them.
  if (idle_timer_ <= 0) rand_.NoteCommand(version);
  idle_timer_ = WEAPON_IDLE_TIME;
  if (look_) look_->SendNow();
  Call<&WeaponNetworkBehavior::CmdAttack>(version, count);
}

void WeaponNetworkBehavior::ShareOverheating() {
  auto* weapon = GetEntity().Get<WeaponSimComponent>();
  if (!weapon) return;
  const bool is_overheated = weapon->IsCoolingFromHeat();
  if (IsServer()) {
    // Only the start and the end of overheating are sent, not the changing heat in between. A
    // value of 0 stands for the end.
    if (is_overheated == (overheat_ > 0)) return;
    SetSyncVar(overheat_, is_overheated ? weapon->GetHeatValue() : 0, OVERHEAT_DIRTY_BIT);
  } else if (TakeReceived(OVERHEAT_DIRTY_BIT) && IsLocalPlayer() && !is_overheated &&
             overheat_ > 0) {
    weapon->SetHeatValue(overheat_);
  }
}

void WeaponNetworkBehavior::CmdAttack(PackedUInt32 version, PackedUInt32 count) {
  command_version_ = version;
  stance_->Orders.Add(CombatOrder::Attack, count);
}

void WeaponNetworkBehavior::RpcAttack(PackedUInt32 version, PackedUInt32 count,
                                      PackedUInt32 rng_count) {
  // The player's device is the source of the attack, so it corrects its generator and doesn't
  // queue the attack again.
  if (IsLocalPlayer()) return rand_.Confirm(version, rng_count);
  // Later attacks don't restart this timer, so during steady attacks the generator is corrected
  // again each time the timer has run out.
  if (idle_timer_ < 0) {
    idle_timer_ = WEAPON_IDLE_TIME;
    rand_.Follow(rng_count);
  }
  stance_->Orders.Add(CombatOrder::Attack, count);
}

void WeaponNetworkBehavior::CmdRelease(PackedUInt32, PackedUInt32 yield) {
  stance_->Orders.AddRelease(yield);
}

void WeaponNetworkBehavior::RpcRelease(PackedUInt32, PackedUInt32 yield) {
  if (IsRemote()) stance_->Orders.AddRelease(yield);
}

}  // namespace Vantor
