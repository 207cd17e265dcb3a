#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "entities/system.h"
#include "entities/zones/interaction.h"
#include "game/event_observers.h"

namespace Vantor {

/// A character's interactions with objects of the map. Scripts send events when the character
/// enters or leaves an object's zone.
class InteractableSimComponent final : public CustomComponent<InteractableSimComponent> {
 public:
  /// Does nothing if no interaction can start now.
  void StartInteraction();
  void Update(int dt);

  /// An empty id changes nothing.
  void EnterZone(std::string_view interaction_id);
  void ExitZone();
  /// For a character who replaces `other`: enters the same zone.
  void SyncWith(const InteractableSimComponent& other);

  /// Null while the character is in no zone of an object.
  const Interaction* GetCurrent() const { return current_.get(); }
  /// How many times the character has started an interaction.
  int GetVersion() const { return version_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  void OnZoneEntered(const InteractionEventInfo& info);
  void OnZoneExited(const InteractionEventInfo& info);
  void ListenForInterruptions();
  /// Calls `call` with each interaction. Stops if an observer destroys the character.
  template <class Call>
  void VisitInteractions(Call&& call);

  EventObservers zones_;
  EventObservers interruptions_;

  // Shared pointers, since an interaction may send an event that destroys the character.
  std::vector<std::shared_ptr<Interaction>> interactions_;
  std::shared_ptr<Interaction> current_;
  int version_ = 0;
};

/// Ignores characters without an `InteractableSimComponent`.
class InteractableSimSystem final : public SimSystem {
 public:
  InteractableSimSystem() : SimSystem(SystemId::InteractableSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
