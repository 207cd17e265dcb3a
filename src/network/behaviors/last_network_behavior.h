#pragma once

#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Completes the set-up of a character or dynamic object on a client. This must be the last
/// behaviour of the entity, so that all others have already received their initial state.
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
