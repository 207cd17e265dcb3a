#include "entities/characters/dynamic_object_component.h"

#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "entities/state_hash.h"
#include "game/event_id.h"

namespace Vantor {

void DynamicObjectComponent::StartClient() const {
  Service::GetClientEventManager().SendEvent(EventId::DynamicObjectClientStarted,
                                             GetAttachedEntity());
}

void DynamicObjectComponent::AddState(StateHash& hash) const {
  hash.Add(DynamicObjectUid, SpawnerUid, SourceSpawner);
}

}  // namespace Vantor
