#pragma once

#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "game/event_observers.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Informs a client's observers that a character or dynamic object is set up. This must be the last
/// behaviour of the entity, so that all others have already received their initial state.
class LastNetworkBehavior final : public DeclaredBehavior<LastNetworkBehavior> {
 public:
  void OnStartClient() override {
    if (GetEntity().Has<CharacterComponent>()) {
      SendClientEvent(EventId::CharacterClientStarted, GetEntity());
    }
    if (GetEntity().Has<DynamicObjectComponent>()) {
      SendClientEvent(EventId::DynamicObjectClientStarted, GetEntity());
    }
  }
  void OnStartLocalPlayer() override {
    if (GetEntity().Has<CharacterComponent>()) {
      SendClientEvent(EventId::CharacterLocalPlayerStarted, GetEntity());
    }
  }
};

}  // namespace Vantor
