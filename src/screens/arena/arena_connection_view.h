#pragma once

#include <memory>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "ui/bindings/matchmaking_elements.h"

namespace Vantor {

class BattleTransportManager;

/// Once `StartPingTimer` is called, measures the latency of the arena's servers. Warns the player
/// of a high latency, and cancels the search if it stays too high for a fair match. Exists while
/// the search screen is visible.
class ArenaConnectionView {
 public:
  explicit ArenaConnectionView(const MatchmakingElements& elements);
  ArenaConnectionView(const ArenaConnectionView&) = delete;
  ArenaConnectionView& operator=(const ArenaConnectionView&) = delete;
  ~ArenaConnectionView();

  /// Pings until this is destroyed or `PingReceived` is sent.
  void StartPingTimer();

 private:
  enum class Quality { Good, Poor, Bad };

  void OnPing(float milliseconds);
  void Show(Quality quality, int milliseconds) const;

  const MatchmakingElements& elements_;
  /// Only for pings; a battle has its own transport.
  const std::unique_ptr<BattleTransportManager> transport_;
  TrueTimer timer_;
  bool is_pinging_ = false;
  /// Rises with `Bad` pings, which may cancel the search, and falls with better ones.
  int high_ping_count_ = 0;
  EventObservers events_;
  Lifetime lifetime_;
};

}  // namespace Vantor
