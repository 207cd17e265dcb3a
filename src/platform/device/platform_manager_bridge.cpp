/*
 * Answers from the settings in `Device`, the culture and the file system. `HasPlayer` decides
 * first: without a player the app's name, the locale and the disk space have fixed values,
 * whatever the machine. Alerts are logged in both cases.
 */
#include "platform/device/platform_manager_bridge.h"

#include <sys/statvfs.h>

#include <algorithm>
#include <cstdint>
#include <limits>

#include "platform/device/device.h"
#include "platform/system/console.h"
#include "platform/system/folders.h"
#include "platform/text/culture.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

std::string PlatformManagerBridge::GetAppName() {
  return Device::Get().HasPlayer ? Device::Get().AppName : "";
}

std::optional<std::string> PlatformManagerBridge::GetLocale() {
  std::string locale = Culture::GetDeviceLocale();
  if (!Device::Get().HasPlayer || locale.empty()) return std::nullopt;
  return locale;
}

int PlatformManagerBridge::GetDiskSpaceAvailableMegabytes() {
  constexpr int kEnough = 2048;  // Enough that the game doesn't warn.
  struct statvfs disk {};
  // `HasPlayer` is tested first, so servers don't query the disk at all.
  if (!Device::Get().HasPlayer || statvfs(Folders::GetData().c_str(), &disk) != 0) return kEnough;
  // Counts the blocks that are free to ordinary users, in 64 bits. A million blocks of 4096 bytes
  // are 4096000000 bytes, which the shift turns into 3906 MB.
  const uint64_t megabytes = uint64_t{disk.f_bavail} * disk.f_frsize >> 20;
  // From 2048 TB on, the number would no longer fit into an `int`.
  return static_cast<int>(std::min<uint64_t>(megabytes, std::numeric_limits<int>::max()));
}

void PlatformManagerBridge::ShowAlert(std::string_view title, std::string_view message,
                                      std::string_view confirm,
                                      std::optional<std::string_view> cancel) {
  Console::Write(ConsoleType::Warning, Format("Alert: {0}: {1} [{2}]", title, message, confirm) +
                                           (cancel ? Format(" [{0}]", *cancel) : ""));
}

}  // namespace Pellix::inline Platform
