#pragma once

#include <memory>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "ui/bindings/matchmaking_elements.h"

namespace Vantor {

class BattleTransportManager;

/// Measures the latency of the arena's servers during the search for an opponent, and warns the
/// player. If it stays too high for a fair match, the search is cancelled. Exists while the search
/// screen is visible.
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
  /// Counts up with `Bad` pings until the search is cancelled, and down with better ones, to 0.
  int high_ping_count_ = 0;
  EventObservers events_;
  Lifetime lifetime_;
};

}  // namespace Vantor
