#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// App-wide functions of a phone's system.
class PlatformManagerBridge {
 public:
  /// Empty on servers.
  static std::string GetAppName();
  /// Such as "en_US"; none on servers, and where the player has set none.
  static std::optional<std::string> GetLocale();
  /// On the disk that has the program's data. 2048 for servers, and where the disk doesn't report
  /// it.
  static int GetDiskSpaceAvailableMegabytes();
  /// Only writes a line to the console.
  static void ShowAlert(std::string_view title, std::string_view message, std::string_view confirm,
                        std::optional<std::string_view> cancel);

  // Fixed results, since only phones have these.
  static std::string GetCurrencyCode() { return "NONE"; }
  static int GetAPILevel() { return 0; }
  static bool IsTablet() { return false; }
  static bool GetAreHeadphonesConnected() { return false; }
  static void GainAudioFocus() {}
  static void EnableKeepScreenOnFlag() {}
  static void DisableKeepScreenOnFlag() {}
};

}  // namespace Pellix::inline Platform
