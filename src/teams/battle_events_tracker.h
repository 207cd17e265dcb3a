#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "game/event_observers.h"

namespace Vantor {

/// The last things that happened in the current simulation, if that is a server's: they are logged
/// when a client says that it no longer agrees.
class BattleEventsTracker {
 public:
  /// Keeps as many as the constant "PVP_GAME_EVENT_QUEUE_SIZE" says.
  BattleEventsTracker();

  /// A numbered line for each, the oldest first.
  std::string GetAllSavedEvents() const;

 private:
  struct BattleEvent {
    int32_t BattleTime;
    EventId Id;
    /// Net id of the entity that the event is about.
    std::optional<uint32_t> NetId;
    std::string Details;
  };

  void SaveBattleEvent(BattleEvent event);

  size_t queue_size_ = 0;
  std::deque<BattleEvent> battle_events_;
  EventObservers events_;
};

}  // namespace Vantor
