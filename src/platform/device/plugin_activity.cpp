/*
 * Collects facts about the machine from the settings, from Linux's files under /sys and from the
 * memory classes. The one instance is created at its first use and owns the notification handler,
 * so all callers share that handler and its `File`.
 */
#include "platform/device/plugin_activity.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "platform/device/device.h"
#include "platform/device/system_info.h"
#include "platform/system/memory.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

/// The first word or number in a file; `missing` if it can't be read.
template <class T>
static T ReadFirst(const std::filesystem::path& file, T missing) {
  T value;
  // Reading stops at white space, so the line break at the end of such a file isn't part of the
  // word.
  return std::ifstream(file) >> value ? value : missing;
}

PluginActivity& PluginActivity::GetInstance() {
  static PluginActivity instance;
  return instance;
}

std::string PluginActivity::GetModel() {
  return Device::Get().HasPlayer ? Device::Get().Model : "";
}

float PluginActivity::GetBatteryPercent() const {
  if (!Device::Get().HasPlayer) return 1;
  // With an error code, a missing folder gives an empty loop instead of an exception.
  std::error_code missing;
  for (const auto& entry :
       std::filesystem::directory_iterator("/sys/class/power_supply", missing)) {
    // Mice and the like have batteries too, of the scope "Device".
    const bool is_own = ReadFirst<std::string>(entry.path() / "type", "") == "Battery" &&
                        ReadFirst<std::string>(entry.path() / "scope", "") != "Device";
    // The file holds a percentage: 87 gives 0.87. An unreadable one counts as full, and the first
    // battery of the machine itself decides.
    if (is_own) return std::clamp(ReadFirst(entry.path() / "capacity", 100.0F) / 100, 0.0F, 1.0F);
  }
  return 1;
}

std::string PluginActivity::GetMemoryInfoDetails() const {
  // The shifts turn bytes into megabytes; the machine's memory already comes in megabytes.
  return Format("heap: {0} MB, process: {1} MB, machine: {2} MB", Memory::GetHeapBytes() >> 20,
                Memory::GetPssSlow() >> 20, SystemInfo::GetSystemMemoryMb());
}

}  // namespace Pellix::inline Platform
