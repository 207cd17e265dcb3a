#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "device/notification_manager.h"
#include "game/event_observers.h"

namespace Vantor {

/// Has the device remind the player of the game while he is away: when there is something to
/// collect, and when he has not come for a while. The content says how, and at which hours of his
/// day.
class NotificationEventHandler {
 public:
  static constexpr std::string_view NOTIFICATION_UID_REENGAGE_LONG = "notif_reengage_long";
  static constexpr std::string_view NOTIFICATION_UID_REENGAGE_SHORT = "notif_reengage_short";
  static constexpr std::string_view NOTIFICATION_UID_DAILY_CRATE = "notif_daily_crate";
  static constexpr std::string_view NOTIFICATION_UID_VITAGEL_SHIPMENT = "notif_vitagel_shipment";

  explicit NotificationEventHandler(NotificationHandler& device);

 private:
  using Created = std::optional<Notification>;

  /// Replaces all pending ones. Sends `LocalNotificationsScheduled` with a
  /// `Boxed<std::vector<Notification>>`. Players get none before they have completed the tutorial.
  void RescheduleAllLocalNotifications();

  // None if it is not worth it. Times are the player's.

  static Created GetReengagementNotification(std::string_view uid);
  static Created GetNextDailyCrateNotification();
  static Created GetFullEnergytNotification();
  static Created CreateNotification(std::string_view uid, DateTime raw_time);
  /// The next hour at which it may come.
  static DateTime EnsureValidNotificationTime(std::string_view uid, DateTime time);

  AndroidNotificationManager manager_;
  EventObservers events_;
};

}  // namespace Vantor
