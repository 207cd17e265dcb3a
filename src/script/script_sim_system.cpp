#include "script/script_sim_system.h"

#include <string_view>

#include "core/host/service.h"
#include "entities/event_id.h"
#include "script/script_component.h"

namespace Vantor {

/// Which script of the entity that an event is about it starts.
static constexpr struct {
  EventId Id;
  std::string_view Key;
} kStartEvents[] = {
    {EventId::AbilityActivated, ScriptId::ABILITY},
    {EventId::CoverAbilityActivated, ScriptId::ABILITY_COVER},
    {EventId::WeaponShotFired, ScriptId::WEAPON},
};

void ScriptSimSystem::OnSystemRegistered() {
  for (const auto& event : kStartEvents) {
    Service::GetSim().GetEventManager().RegisterObserver(this, event.Id);
  }
}

void ScriptSimSystem::OnSystemUnregistered() {
  for (const auto& event : kStartEvents) {
    Service::GetSim().GetEventManager().UnregisterObserver(this, event.Id);
  }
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
  for (const auto& event : kStartEvents) {
    if (scripts && static_cast<int>(event.Id) == id) scripts->StartScript(event.Key);
  }
  return EatResponse::NotEaten;
}

}  // namespace Vantor
