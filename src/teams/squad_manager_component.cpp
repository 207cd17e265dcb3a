#include "teams/squad_manager_component.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "entities/state_hash.h"
#include "teams/player_manager_component.h"

namespace Vantor {

SquadManagerComponent* SquadManagerComponent::Find(int player_number) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Find(player_number);
  return player ? player->GetAttachedEntity()->Get<SquadManagerComponent>() : nullptr;
}

void SquadManagerComponent::Initialize(std::string_view squad_uid) {
  squad_uid_ = squad_uid;
  characters_ = Service::GetContentDatabase().GetStringArray(squad_uid, SquadsColumnId::Characters);
  spawn_index_ = 0;
}

void SquadManagerComponent::AddState(StateHash& hash) const { hash.Add(squad_uid_, spawn_index_); }

void SquadManagerComponent::OnDetached(Entity&) {
  squad_uid_.clear();
  characters_ = {};
  spawn_index_ = 0;
}

}  // namespace Vantor
