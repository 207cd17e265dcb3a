#pragma once

#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Comes after all others of an entity, and lets it begin on a client when they have brought its
/// state.
class LastNetworkBehavior final : public DeclaredBehavior<LastNetworkBehavior> {
 public:
  void OnStartClient() override {
    if (const auto* character = GetEntity().Get<CharacterComponent>()) character->StartClient();
    if (const auto* object = GetEntity().Get<DynamicObjectComponent>()) object->StartClient();
  }
  void OnStartLocalPlayer() override {
    const auto* character = GetEntity().Get<CharacterComponent>();
    if (character) character->StartLocalPlayer();
  }
};

}  // namespace Vantor
