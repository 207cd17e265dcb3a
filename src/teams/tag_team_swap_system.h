#pragma once

#include "core/vantor.h"
#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

struct TagTeamInfo;

/// Carries out the swaps that players ask for, and sends the next one in for the fallen. Its
/// entities are the player managers about which this simulation decides.
class TagTeamSwapSystem final : public SimSystem {
 public:
  TagTeamSwapSystem() : SimSystem(SystemId::TagTeamSwap) {}

  /// -1 if the active member has no swap component.
  static int GetActiveCharacterSwapRequestIndex(const TagTeamInfo& team);

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
