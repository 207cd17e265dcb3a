/*
 * Starts scripts in two ways: an ability, cover ability or weapon shot event starts its entity's
 * script of the matching key at once, while queued scripts start in the next time step after
 * `StartScripts`.
 */
#include "script/script_sim_system.h"

#include <utility>

#include "script/script_component.h"

namespace Vantor {

void ScriptSimSystem::OnSystemRegistered() {
  for (const auto& [id, key] : {std::pair(EventId::AbilityActivated, ScriptId::ABILITY),
                                {EventId::CoverAbilityActivated, ScriptId::ABILITY_COVER},
                                {EventId::WeaponShotFired, ScriptId::WEAPON}}) {
    events_.OnSim(id, [key = key](const Entity& entity) {
      if (auto* scripts = entity.Get<ScriptComponent>()) scripts->StartScript(key);
    });
  }
}

void ScriptSimSystem::OnSimTime(uint32_t dt) {
  // Without a queued script, the pass over the entities is skipped.
  if (has_started_ && ScriptComponent::IsAnyQueued()) SimSystem::OnSimTime(dt);
}

void ScriptSimSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  if (auto* scripts = entity.Get<ScriptComponent>()) scripts->StartQueuedScripts();
}

}  // namespace Vantor
