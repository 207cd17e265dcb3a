#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "device/notification_manager.h"
#include "game/event_observers.h"

namespace Vantor {

/// Schedules the device's reminders for a player who is away: when there is something to collect,
/// and when he has not played for a while. The content sets their texts, delays and allowed hours.
class NotificationEventHandler {
 public:
  static constexpr std::string_view NOTIFICATION_UID_REENGAGE_LONG = "notif_reengage_long";
  static constexpr std::string_view NOTIFICATION_UID_REENGAGE_SHORT = "notif_reengage_short";
  static constexpr std::string_view NOTIFICATION_UID_DAILY_CRATE = "notif_daily_crate";
  static constexpr std::string_view NOTIFICATION_UID_VITAGEL_SHIPMENT = "notif_vitagel_shipment";

  explicit NotificationEventHandler(NotificationHandler& device);

 private:
  using Created = std::optional<Notification>;

  /// Replaces all pending notifications, and sends `LocalNotificationsScheduled` with a
  /// `Boxed<std::vector<Notification>>`. Does nothing before the player has completed the tutorial.
  void RescheduleAllLocalNotifications();

  // Empty if there is no reason for a notification, or it would come too soon. Times are local.

  static Created GetReengagementNotification(std::string_view uid);
  static Created GetNextDailyCrateNotification();
  static Created GetFullEnergyNotification();
  static Created CreateNotification(std::string_view uid, DateTime raw_time);
  /// `time`, or the next allowed hour if the content does not allow the notification then.
  static DateTime EnsureValidNotificationTime(std::string_view uid, DateTime time);

  AndroidNotificationManager manager_;
  EventObservers events_;
};

}  // namespace Vantor
