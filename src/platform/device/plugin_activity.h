#pragma once

#include <string>

#include "platform/device/notification_handler.h"

namespace Pellix::inline Platform {

/// The program as a phone's system sees it.
class PluginActivity {
 public:
  static PluginActivity& GetInstance();

  static std::string GetManufacturer() { return ""; }
  /// Empty on servers.
  static std::string GetModel();
  bool GetIsRestrictedProfile() const { return false; }
  /// From 0 to 1, in spite of its name; 1 on servers and without a battery.
  float GetBatteryPercent() const;
  /// For logs.
  std::string GetMemoryInfoDetails() const;
  NotificationHandler& GetNotificationHandler() { return notification_handler_; }

 private:
  NotificationHandler notification_handler_;
};

}  // namespace Pellix::inline Platform
