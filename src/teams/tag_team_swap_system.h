#pragma once

#include "core/vantor.h"
#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

struct TagTeamInfo;

/// Carries out requested swaps, and replaces dead heroes. Clients receive these swaps from the
/// server, so players are only added to this system in the authoritative simulation.
class TagTeamSwapSystem final : public SimSystem {
 public:
  TagTeamSwapSystem() : SimSystem(SystemId::TagTeamSwap) {}

  /// The index of the hero that the player has requested, or of the active hero if there is no
  /// request. -1 if the active hero has no `TagTeamSwapComponent`.
  static int GetActiveCharacterSwapRequestIndex(const TagTeamInfo& team);

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
