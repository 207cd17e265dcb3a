#pragma once

#include <span>
#include <string>
#include <string_view>

#include "content/records/notification.h"
#include "core/vantor.h"
#include "platform/device/notification_handler.h"

namespace Vantor {

/// The device's reminders, as the game speaks of them.
class AndroidNotificationManager {
 public:
  explicit AndroidNotificationManager(NotificationHandler& device) : device_(device) {}

  /// Tells, with `LocalNotificationReceived`, of what the device has shown while the game was away.
  /// Then it has none left.
  void Init();
  /// `notification`: its time is the player's.
  void ScheduleLocalNotification(const Notification& notification);
  void BatchScheduleLocalNotifications(std::span<const Notification> notifications);
  void ClearReceivedLocalNotifications() { device_.ClearReceivedLocalNotifications(); }
  void ClearAllPendingLocalNotifications() { device_.ClearAllNotifications(); }
  void ClearPendingLocalNotification(std::string_view key, std::string_view object_id) {
    device_.ClearPendingLocalNotification(key, object_id);
  }

 private:
  void LogReceivedLocalNotifications() const;

  NotificationHandler& device_;
};

}  // namespace Vantor
