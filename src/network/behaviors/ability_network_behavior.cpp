#include "network/behaviors/ability_network_behavior.h"

#include <utility>

#include "combat/abilities/ability_sim_component.h"

namespace Vantor {

void AbilityNetworkBehavior::Awake() {
  if (const auto* ability = GetEntity().Get<AbilitySimComponent>()) rand_.Track(ability->GetRng());
}

void AbilityNetworkBehavior::Update() {
  const auto* ability = GetEntity().Get<AbilitySimComponent>();
  if (!ability || !IsLocalPlayer()) return;
  if (std::exchange(last_sim_version_, ability->GetVersion()) == ability->GetVersion()) return;
  const auto version = static_cast<uint32_t>(ability->GetVersion());
  rand_.NoteCommand(version);
  Call<&AbilityNetworkBehavior::CmdAbility>(version);
}

void AbilityNetworkBehavior::CmdAbility(PackedUInt32 activate_version) {
  command_version_ = activate_version;
  is_wanted_ = true;
}

void AbilityNetworkBehavior::FixedUpdate(float) {
  auto* ability = GetEntity().Get<AbilitySimComponent>();
  if (!ability || !IsServer()) return;
  if (std::exchange(is_wanted_, false)) ability->TryActivateAbility();
  if (std::exchange(last_sim_version_, ability->GetVersion()) == ability->GetVersion()) return;
  Call<&AbilityNetworkBehavior::RpcAbility>(command_version_, rand_.GetCount());
}

void AbilityNetworkBehavior::RpcAbility(PackedUInt32 activate_version, PackedUInt32 rng_count) {
  if (IsLocalPlayer()) return rand_.Confirm(activate_version, rng_count);
  rand_.Follow(rng_count);
}

}  // namespace Vantor
