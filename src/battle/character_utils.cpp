#include "battle/character_utils.h"

#include "combat/health_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/system_manager.h"
#include "game/event_id.h"

namespace Vantor {

bool CharacterUtils::IsCharacterDead(const Entity& entity) {
  const auto* health = entity.Get<HealthSimComponent>();
  return !health || health->IsDead();
}

bool CharacterUtils::IsCharacterAnEnemy(const Entity& entity, const Entity& other) {
  const auto* groups = other.Get<GroupComponent>();
  return groups && groups->HasRelationshipTo(GroupRelationship::RelationshipEnemy, entity);
}

void CharacterUtils::DeactivateCharacter(Entity& entity) {
  constexpr SystemId kSystems[] = {
      SystemId::MovementSim, SystemId::NodeMovement,    SystemId::RotationSim,
      SystemId::Vision,      SystemId::TriggerZoneSim,  SystemId::ArenaTargetingSim,
      SystemId::MeleeSim,    SystemId::InteractableSim, SystemId::Aggro,
      SystemId::Behavior,    SystemId::AITargeting};
  if (auto* character = entity.Get<CharacterComponent>()) character->IsActive = false;
  for (const SystemId id : kSystems) {
    if (auto* system = Service::GetSim().GetSimSystems().GetSimSystem(id)) {
      system->RemoveEntity(entity);
    }
  }
  Service::GetSim().GetEventManager().SendEvent(EventId::CharacterDeactivated, &entity);
}

std::string_view CharacterUtils::GetCoverAbilityScriptId(std::string_view character_uid) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const auto ability = content.GetString(character_uid, CharactersColumnId::CoverAbilityId);
  return ability ? content.GetString(*ability, AbilitiesColumnId::AbilityScript, "") : "";
}

}  // namespace Vantor
