/*
 * A new attack version on the local player's device goes out as a command, which sets a flag on
 * the server. A fixed step there starts the attack, and the server's new version is sent to
 * clients with the damage generator's count. Remote clients start theirs through the same flag.
 */
#include "network/behaviors/melee_attack_network_behavior.h"

#include <utility>

#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_utils.h"
#include "combat/player_orders.h"

namespace Vantor {

void MeleeAttackNetworkBehavior::Awake() {
  const auto* melee = GetEntity().Get<MeleeAttackSimComponent>();
  if (melee) damage_rand_.Track(melee->GetWeapon().GetDamageRng());
}

void MeleeAttackNetworkBehavior::FixedUpdate(float) {
  if (!GetEntity().Has<MeleeAttackSimComponent>()) return;
  if (is_wanted_ && PlayerOrders::CanApplyYet(GetEntity(), IsServer())) {
    // Cleared before `CanAct` is asked, so a refused attack is dropped, not retried.
    is_wanted_ = false;
    if (IsClient() || PlayerOrders::CanAct(GetEntity())) {
      MeleeUtils::StartMeleeAttack(GetEntity(), nullptr);
    }
  }
  const auto* melee = GetEntity().Get<MeleeAttackSimComponent>();
  if (!melee || IsRemote() || !HasNewVersion(*melee)) return;
  if (IsServer()) {
    return Call<&MeleeAttackNetworkBehavior::RpcMelee>(command_version_, damage_rand_.GetCount());
  }
  const auto version = static_cast<uint32_t>(melee->GetVersion());
  damage_rand_.NoteCommand(version);
  Call<&MeleeAttackNetworkBehavior::CmdMelee>(version);
}

void MeleeAttackNetworkBehavior::CmdMelee(PackedUInt32 version) {
  // If versions 4 and 5 arrive before a step applies them, one attack starts and 5 is sent back.
  command_version_ = version;
  is_wanted_ = true;
}

void MeleeAttackNetworkBehavior::RpcMelee(PackedUInt32 version, PackedUInt32 damage_rng_count) {
  if (IsLocalPlayer()) return damage_rand_.Confirm(version, damage_rng_count);
  damage_rand_.Follow(damage_rng_count);
  is_wanted_ = true;
}

}  // namespace Vantor
