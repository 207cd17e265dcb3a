#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Pellix::inline Platform {

/// Reminders that a phone shows while the game isn't running. A desktop shows none: each is logged
/// to the console and, if there is a `File` to store it, counts as shown once it is due.
class NotificationHandler {
 public:
  /// The notifications that were shown, as JSON; empty if there are none.
  std::string GetReceivedLocalNotifications() const;
  /// Does nothing on servers. `due_utc_ms`: decimal milliseconds since 1970.
  void ScheduleLocalNotification(std::string_view id, std::string_view message,
                                 std::string_view sound, std::string_view due_utc_ms,
                                 std::string_view key, std::string_view object_id);
  /// Removes the pending notifications. Those that were shown stay.
  void ClearAllNotifications();
  void ClearReceivedLocalNotifications();
  void ClearPendingLocalNotification(std::string_view key, std::string_view object_id);

  /// The path of the file that stores reminders; if empty, none are stored.
  std::string File;

 private:
  struct Entry {
    int64_t DueMs = 0;
    std::string Key;
    std::string Json;
  };

  static bool IsShown(const Entry& entry);
  std::vector<Entry> Load() const;
  void Save(const std::vector<Entry>& entries) const;
  void RemoveIf(auto&& is_over) const;
};

}  // namespace Pellix::inline Platform
