/*
 * Starts a character's two passive abilities from their content rows and adds both to the state
 * hash. Attaching creates the random generators, which must happen before either ability starts,
 * because a script receives the generator of its slot.
 */
#include "combat/abilities/passive_sim_component.h"

#include "combat/buffs/buff_controller.h"
#include "combat/entity_rand.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "entities/state_hash.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {

void PassiveSimComponent::InitializeAbility(Passive& passive, std::string_view uid,
                                            std::string_view category) {
  using Id = AbilitiesColumnId;
  // The uid is set before the class is checked, so the getters and the hash report it even for an
  // ability that starts nothing here.
  passive.Uid = uid;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Abilities, uid);
  const std::string_view ability_class = row.GetString(Id::AbilityClass, "");
  const std::string_view script_id = row.GetString(Id::AbilityScript, "");
  const GameSim& sim = GameService::GetSim();
  if (ability_class == "CombatAlways") {
    sim.BuffController->ApplyBuffStack({}, *GetAttachedEntity(), row.GetString(Id::BuffId, ""));
  } else if (ability_class == "CombatTriggered" && !script_id.empty() && sim.ScriptLoader) {
    // The category makes the keys of the two slots' scripts differ, even if both rows name the
    // same script.
    sim.ScriptLoader->LoadScript(*GetAttachedEntity(),
                                 Format("{0}_{1}", ScriptId::PASSIVE, category), script_id, true,
                                 {.Rng = passive.Rng});
  }
}

void PassiveSimComponent::AddState(StateHash& hash) const {
  for (const Passive* passive : {&passive_, &destiny_}) {
    hash.Add(passive->Uid);
    AddRandState(hash, passive->Rng.get());
  }
}

void PassiveSimComponent::OnAttached(Entity&) {
  passive_.Rng = MakeEntityRand();
  destiny_.Rng = MakeEntityRand();
}

}  // namespace Vantor
