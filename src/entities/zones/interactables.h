#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "entities/system.h"
#include "entities/zones/interaction.h"
#include "game/event_observers.h"

namespace Vantor {

/// A character's interactions with objects of the map, and the object that it stands at, which
/// scripts set by events.
class InteractableSimComponent final : public CustomComponent<InteractableSimComponent> {
 public:
  /// Does nothing if no interaction can start now.
  void StartInteraction();
  void Update(int dt);

  /// An empty id changes nothing.
  void EnterZone(std::string_view interaction_id);
  void ExitZone();
  /// Enters the zones of a partner whose place this character takes.
  void SyncWith(const InteractableSimComponent& other);

  /// Null while the character is nowhere near.
  const Interaction* GetCurrent() const { return current_.get(); }
  /// How often the character has started something.
  int GetVersion() const { return version_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  void OnZoneEntered(const InteractionEventInfo& info);
  void OnZoneExited(const InteractionEventInfo& info);
  void ListenForInterruptions();
  /// Calls each, whatever observers do to the component meanwhile.
  template <class Call>
  void VisitInteractions(Call&& call);

  EventObservers zones_;
  EventObservers interruptions_;

  // Shared with the calls that run in them, in whose events the character may go.
  std::vector<std::shared_ptr<Interaction>> interactions_;
  std::shared_ptr<Interaction> current_;
  int version_ = 0;
};

/// Characters without an interactable component have no part in it.
class InteractableSimSystem final : public SimSystem {
 public:
  InteractableSimSystem() : SimSystem(SystemId::InteractableSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
