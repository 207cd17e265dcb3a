/*
 * Adds to the state hash the same three fields that `OnDetached` resets.
 */
#include "entities/characters/dynamic_object_component.h"

#include "entities/state_hash.h"

namespace Vantor {

void DynamicObjectComponent::AddState(StateHash& hash) const {
  hash.Add(DynamicObjectUid, SpawnerUid, SourceSpawner);
}

}  // namespace Vantor
