#pragma once

#include <memory>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "ui/bindings/matchmaking_elements.h"

namespace Vantor {

class BattleTransportManager;

/// Watches how long messages take to the arena's servers while an opponent is looked for, and warns
/// the player. It is there while the search can be seen. Who stays too slow for a fair match is
/// taken out of the search.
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
  /// Only for this; a battle has its own.
  const std::unique_ptr<BattleTransportManager> transport_;
  TrueTimer timer_;
  bool is_pinging_ = false;
  /// Slow answers, less the good ones since.
  int high_ping_count_ = 0;
  EventObservers events_;
  Lifetime lifetime_;
};

}  // namespace Vantor
