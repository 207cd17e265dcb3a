#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Stands in for a phone's system: facts about the app and the device, and alerts.
class PlatformManagerBridge {
 public:
  /// Empty on servers.
  static std::string GetAppName();
  /// Such as "en_US"; none on servers, and where the player has set none.
  static std::optional<std::string> GetLocale();
  /// Free space on the disk with the program's data; 2048 on servers, and if it is unknown.
  static int GetDiskSpaceAvailableMegabytes();
  /// Only writes a line to the console.
  static void ShowAlert(std::string_view title, std::string_view message, std::string_view confirm,
                        std::optional<std::string_view> cancel);

  // Only meaningful on phones: these return fixed values or do nothing.
  static std::string GetCurrencyCode() { return "NONE"; }
  static int GetAPILevel() { return 0; }
  static bool IsTablet() { return false; }
  static bool GetAreHeadphonesConnected() { return false; }
  static void GainAudioFocus() {}
  static void EnableKeepScreenOnFlag() {}
  static void DisableKeepScreenOnFlag() {}
};

}  // namespace Pellix::inline Platform
