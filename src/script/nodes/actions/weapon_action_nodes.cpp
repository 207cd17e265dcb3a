// Nodes that control a character's aim, stance and weapon.

#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/sheet_id.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"

namespace Vantor {

namespace {

/// Does nothing while the character can aim by itself.
void AimAt(Self self, const Vector3& position) {
  // The position is used once per trigger, so a moving target is not followed: the node has to be
  // triggered again.
  auto* look = ComponentOf<LookSimComponent>(self.Entity);
  if (look && !look->IsEnabled()) look->ComputeLookAt(position);
}

// True on the "Ready or Idle" port means ready, false means idle. An entity without a stance
// component is ignored.
void ChangeStance(Self self, bool to_ready) {
  auto* stance = ComponentOf<StanceSimComponent>(self.Entity);
  if (stance) to_ready ? stance->TransitionToReady() : stance->TransitionToIdle();
}

void ChangeWeapon(Self self, const NameOf<SheetId::Weapons>& id) {
  if (auto* weapon = ComponentOf<WeaponSimComponent>(self.Entity)) weapon->ChangeWeapon(id.Get());
}

/// Includes the weapon's projectiles: otherwise its first shots would be invisible.
void PreloadWeapon(Script&, std::string_view id) {
  // Without battle needs to add to, nothing is registered and the script can still start.
  if (BattleNeeds* needs = GetBattleNeeds()) needs->RegisterWeapon(id);
}

// The heat is handed to the component as given; no range is applied here.
void SetWeaponHeat(Self self, float heat) {
  if (auto* weapon = ComponentOf<WeaponSimComponent>(self.Entity)) weapon->SetHeatValue(heat);
}

// The name given to Preloading must equal that of a text input in the same row, because
// Node::Preload looks the port up by this name and asserts that it exists.
const NodeFunction kWeaponActions[] = {
    {"AimAtNode", {"Entity", "Position"}, AimAt},
    {"ChangeStanceNode", {"Entity", "Ready or Idle"}, ChangeStance},
    NodeFunction("ChangeWeaponNode", {"Entity", "Weapon Id"}, ChangeWeapon)
        .Preloading("Weapon Id", PreloadWeapon),
    {"SetWeaponHeatNode", {"Entity", "Heat Value"}, SetWeaponHeat},
};

}  // namespace

void AddWeaponActionNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Weapons.{0}", kWeaponActions);
}

}  // namespace Vantor
