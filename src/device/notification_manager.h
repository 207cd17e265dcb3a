#pragma once

#include <span>
#include <string>
#include <string_view>

#include "content/records/notification.h"
#include "core/vantor.h"
#include "platform/device/notification_handler.h"

namespace Vantor {

/// Schedules the game's notifications on the device.
class AndroidNotificationManager {
 public:
  explicit AndroidNotificationManager(NotificationHandler& device) : device_(device) {}

  /// Sends `LocalNotificationReceived` for each notification that the device has shown since the
  /// last call. Then clears these and all pending ones.
  void Init();
  /// The notification's time is local.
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
