#pragma once

#include <deque>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "game/payloads/hud_payloads.h"

namespace Vantor {

class HudElements;

/// Shows banners one after the other. They wait while the HUD is hidden, and from the hero's
/// death until the next hero is in play.
class HudNotifications {
 public:
  /// Seconds of view time.
  static constexpr float MESSAGE_DURATION = 3.33F;

  explicit HudNotifications(HudElements& elements);

  void QueueNotification(const HudNotificationModel& notification);
  /// False if other notifications are waiting, or all must wait for the next hero.
  bool IsFree() const { return waiting_.empty() && !is_swapping_; }
  void SetVisible(bool visible);

 private:
  void ShowNext();

  HudElements& elements_;
  std::deque<HudNotificationModel> waiting_;
  bool is_visible_ = false;
  bool is_swapping_ = false;
  ViewTimer showing_;
  EventObservers events_;
};

}  // namespace Vantor
