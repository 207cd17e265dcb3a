#include "script/script_sim_system.h"

#include <string_view>

#include "script/script_component.h"

namespace Vantor {

/// Which script of the entity that an event is about it starts.
static std::string_view GetStartedKey(EventId event) {
  if (event == EventId::AbilityActivated) return ScriptId::ABILITY;
  return event == EventId::WeaponShotFired ? ScriptId::WEAPON : ScriptId::ABILITY_COVER;
}

void ScriptSimSystem::OnSimTime(uint32_t dt) {
  if (has_started_ && ScriptComponent::IsAnyQueued()) SimSystem::OnSimTime(dt);
}

void ScriptSimSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  if (auto* scripts = entity.Get<ScriptComponent>()) scripts->StartQueuedScripts();
}

EatResponse ScriptSimSystem::OnEvent(int id, Object* cookie) {
  const auto* entity = dynamic_cast<Entity*>(cookie);
  auto* scripts = entity ? entity->Get<ScriptComponent>() : nullptr;
  if (scripts) scripts->StartScript(GetStartedKey(static_cast<EventId>(id)));
  return EatResponse::NotEaten;
}

}  // namespace Vantor
