/*
 * Connects the device with the game's events: messages from plug-ins become client events, and the
 * end of a battle lets the screen sleep again. The constructor sets up both.
 */
#include "device/platform_controller.h"

#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/device/plugin_receiver.h"
#include "platform/device/system_info.h"

namespace Vantor {

namespace {

class PlatformManagerComponent final : public PluginReceiver {
  void OnPluginMessage(const std::string& method, const std::string& text) override {
    // While the game reloads, nothing can receive the event.
    const bool is_heard = GameService::HasInstance() && GameService::Get().DevicePlatformController;
    if (method != "PlaybackStateChanged" || !is_heard) return;
    // Any text other than "playing" counts as not playing.
    SendClientEvent(EventId::DeviceMusicPlayerStateChanged, Boxed<bool>(text == "playing"));
  }
};

}  // namespace

PlatformController::PlatformController() {
  events_.OnClient(EventId::EndBattleUiDisplayed, [this] { AllowDeviceToSleep(); });
  SendClientEvent(EventId::PlatformManagerInitialized);
  PluginReceiver::Install<PlatformManagerComponent>(COMPONENT_NAME);
}

std::string PlatformController::GetOsVersion() const {
  std::string version = SystemInfo::GetOperatingSystem();
  // Digits from all parts of the name run together: "Sys 4.1 b7" gives "4.17".
  std::erase_if(version, [](char c) { return c != '.' && (c < '0' || c > '9'); });
  return version;
}

void PlatformController::CheckForLowDiskSpace() const {
  // Exactly the threshold still alerts: 1024 MB shows the message, 1025 MB does not.
  if (Bridge::GetDiskSpaceAvailableMegabytes() > DISK_SPACE_THRESHOLD_MB) return;
  const Lang& lang = Service::GetLang();
  ShowOneButtonNativeAlert(lang.Get(StringId::DISK_SPACE_FULL_TITLE),
                           lang.Get(StringId::DISK_SPACE_FULL_MSG), lang.Get(StringId::OK));
}

}  // namespace Vantor
