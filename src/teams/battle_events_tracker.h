#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "game/event_observers.h"

namespace Vantor {

/// Keeps the latest events of the server's simulation. They are logged when a client reports that
/// its state differs from the server's.
class BattleEventsTracker {
 public:
  /// The game constant "PVP_GAME_EVENT_QUEUE_SIZE" is the maximum number of events that are kept.
  /// On clients, none are kept.
  BattleEventsTracker();

  /// Returns one numbered line for each event, beginning with the oldest event.
  std::string GetAllSavedEvents() const;

 private:
  struct BattleEvent {
    int32_t BattleTime;
    EventId Id;
    /// The net id of the entity to which the event refers.
    std::optional<uint32_t> NetId;
    std::string Details;
  };

  void SaveBattleEvent(BattleEvent event);

  size_t queue_size_ = 0;
  std::deque<BattleEvent> battle_events_;
  EventObservers events_;
};

}  // namespace Vantor
