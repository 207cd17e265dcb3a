#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/event_observers.h"
#include "platform/device/platform_manager_bridge.h"
#include "platform/device/plugin_activity.h"

namespace Vantor {

/// The device's functions that the game uses. Also sends `DeviceMusicPlayerStateChanged` for the
/// device's music player, with a `Boxed<bool>` that says whether it plays.
class PlatformController {
 public:
  /// The name of the scene object that plug-ins call. It isn't destroyed when the game reloads.
  static constexpr const char* COMPONENT_NAME = "Platform Manager";
  static constexpr int DISK_SPACE_THRESHOLD_MB = 1024;
  static constexpr int FULL_DISK_MB = 100;

  /// Sends `PlatformManagerInitialized`.
  PlatformController();

  std::string GetAppName() const { return Bridge::GetAppName(); }
  /// Such as "en_US"; empty if there is none.
  std::optional<std::string> GetDeviceLocale() const { return Bridge::GetLocale(); }
  std::string GetCurrencyCode() const { return Bridge::GetCurrencyCode(); }
  std::string GetMachine() const { return PluginActivity::GetManufacturer(); }
  std::string GetModel() const { return PluginActivity::GetModel(); }
  // Abbreviations for analytics.
  std::string GetOS() const { return "ga"; }
  std::string GetPlatform() const { return "and"; }
  /// The digits and points of the system's name.
  std::string GetOsVersion() const;
  int GetAPILevel() const { return Bridge::GetAPILevel(); }
  bool IsTablet() const { return Bridge::IsTablet(); }
  bool IsRestrictedProfile() const {
    return PluginActivity::GetInstance().GetIsRestrictedProfile();
  }
  bool AreHeadphonesConnected() const { return Bridge::GetAreHeadphonesConnected(); }
  /// Always false, since this kind of device only reports changes.
  bool IsMusicPlaying() const { return false; }

  void GainAudioFocus() const { Bridge::GainAudioFocus(); }
  void PreventDeviceFromSleeping() const { Bridge::EnableKeepScreenOnFlag(); }
  void AllowDeviceToSleep() const { Bridge::DisableKeepScreenOnFlag(); }

  // The player's answer is not reported.
  void ShowOneButtonNativeAlert(std::string_view title, std::string_view message,
                                std::string_view button) const {
    Bridge::ShowAlert(title, message, button, std::nullopt);
  }
  void ShowTwoButtonNativeAlert(std::string_view title, std::string_view message,
                                std::string_view confirm, std::string_view cancel) const {
    Bridge::ShowAlert(title, message, confirm, cancel);
  }
  /// Does nothing: this kind of device has no such dialog.
  void ShowNativeRateAppDialog() const {}
  /// Alerts the player if there is too little space. The game's texts must be loaded.
  void CheckForLowDiskSpace() const;
  /// Whether a full disk may be why something fails. The local services then create no accounts.
  static bool IsDiskFull() { return Bridge::GetDiskSpaceAvailableMegabytes() < FULL_DISK_MB; }

 private:
  using Bridge = PlatformManagerBridge;

  EventObservers events_;
};

}  // namespace Vantor
