#pragma once

#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Reminders that a phone shows while the game is away. A desktop shows none, so none is ever
/// pending or received.
class NotificationHandler {
 public:
  /// JSON; empty for none.
  std::string GetReceivedLocalNotifications() const { return ""; }
  /// A line on the console, except on servers. `due_utc_ms`: decimal milliseconds since 1970.
  void ScheduleLocalNotification(std::string_view id, std::string_view message,
                                 std::string_view sound, std::string_view due_utc_ms,
                                 std::string_view key, std::string_view object_id);
  void ClearAllNotifications() {}
  void ClearReceivedLocalNotifications() {}
  void ClearPendingLocalNotification(std::string_view /*key*/, std::string_view /*object_id*/) {}
};

}  // namespace Pellix::inline Platform
