#include "entities/characters/dynamic_object_component.h"

#include "entities/state_hash.h"
#include "game/event_observers.h"

namespace Vantor {

void DynamicObjectComponent::StartClient() const {
  SendClientEvent(EventId::DynamicObjectClientStarted, *GetAttachedEntity());
}

void DynamicObjectComponent::AddState(StateHash& hash) const {
  hash.Add(DynamicObjectUid, SpawnerUid, SourceSpawner);
}

}  // namespace Vantor
