#pragma once

#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "game/event_observers.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Sends events on a client when a character or dynamic object was spawned there, and when the
/// player gets control of a character. This must be the entity's last behaviour, so that
/// `OnStartClient` of the others has already run.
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
