#pragma once

#include <cstdint>
#include <functional>

#include "backend/client/command.h"
#include "core/host/timers.h"
#include "core/vantor.h"
#include "platform/system/lifetime.h"
#include "player_meta/alliance/alliance_msg.h"

namespace Vantor {

class AllianceManager;

/// Polls the backend for the alliance's events.
class NotificationController {
 public:
  using NotificationCallback = std::function<void(AllianceMsgs)>;

  /// `manager` must outlive this.
  NotificationController(AllianceManager& manager, NotificationCallback callback);

  /// Fetches the latest events, then polls for new ones.
  void Enable();
  void Disable();
  /// In seconds; 0 changes nothing.
  void SetRefreshRate(float rate);

 private:
  static constexpr float DEFAULT_POLL_TIMER = 30;

  void ResetPollTimer();
  void GetNotifications();
  void OnNotificationReceived(Corvane::Tarvo::CommandCallResult& reply);

  AllianceManager& manager_;
  const NotificationCallback callback_;
  ViewTimer poll_timer_;
  float refresh_rate_ = DEFAULT_POLL_TIMER;
  bool is_enabled_ = false;
  bool can_send_request_ = true;
  /// Time of the newest event received, in seconds since 1970.
  int64_t last_notification_time_ = 0;
  /// Renewed by `Enable` and `Disable`: replies to earlier requests are dropped.
  Lifetime session_;
};

}  // namespace Vantor
