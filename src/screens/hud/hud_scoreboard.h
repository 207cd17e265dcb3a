#pragma once

#include <cstdint>
#include <string_view>

#include "game/event_observers.h"
#include "match/game_mode.h"
#include "ui/framework/elements.h"

namespace Vantor {

class HudElements;
class HudNotifications;

/// The top of the HUD: clock, waves and the arena's score, as scripts set them.
class HudScoreboard {
 public:
  /// Seconds left at which the clock begins to warn.
  static constexpr int32_t WARNING_TIME = 10;

  /// `notifications` must outlive this.
  HudScoreboard(HudElements& elements, VantorGameMode game_mode, HudNotifications& notifications);

  /// Updates the animators, which have missed all changes while the HUD was hidden.
  void OnShown();

 private:
  void ToggleCountdownTimer(bool show);
  void UpdateCountdownTime(int32_t seconds_left);
  void ToggleWaveCounter(bool show);
  void UpdateTeamScore(char team, int32_t points) const;

  HudElements& elements_;
  HudNotifications& notifications_;
  const bool has_scores_;
  // The clock's elements; missions and the arena have different ones.
  IElement& timer_;
  ILabel& minutes_;
  ILabel& seconds_;
  bool is_timer_shown_ = false;
  bool is_wave_counter_shown_ = false;
  bool has_timer_started_ = false;
  bool is_timer_warning_ = false;
  EventObservers events_;
};

}  // namespace Vantor
