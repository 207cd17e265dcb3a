#pragma once

#include <string>

#include "platform/device/notification_handler.h"

namespace Pellix::inline Platform {

/// What a phone's system offers to its running app: facts about the device, and notifications.
class PluginActivity {
 public:
  static PluginActivity& GetInstance();
  PluginActivity(const PluginActivity&) = delete;
  PluginActivity& operator=(const PluginActivity&) = delete;

  static std::string GetManufacturer() { return ""; }
  /// Empty on servers.
  static std::string GetModel();
  bool GetIsRestrictedProfile() const { return false; }
  /// From 0 to 1, in spite of its name; 1 on servers and without a battery.
  float GetBatteryPercent() const;
  std::string GetMemoryInfoDetails() const;
  NotificationHandler& GetNotificationHandler() { return notification_handler_; }

 private:
  PluginActivity() = default;

  NotificationHandler notification_handler_;
};

}  // namespace Pellix::inline Platform
