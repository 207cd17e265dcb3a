#pragma once

#include <cstdint>
#include <string>

namespace Vantor {

/// The process's memory use, and how much it should use at most. Sizes are in megabytes.
struct MemoryProfiler {
  // Shares of the device's memory.
  static constexpr float TARGET_MEMORY_THRESHOLD = 0.3F;
  static constexpr float MAX_MEMORY_THRESHOLD = 0.4F;

  /// This process's memory, in spite of the name. Slow.
  static float GetSystemMemoryMB();
  static std::string GetMemoryInfoDetails();
  static float GetTargetMemorySize();
  static float GetMaxMemorySize();
  static float GetTargetAvailableMemoryRemaining(float used) {
    return GetTargetMemorySize() - used;
  }
  static int32_t GetTargetUsedMemoryPercentage(float used);

  void OnLowMemoryWarningReceived() { MemoryAtOsWarning = GetSystemMemoryMB(); }

  float MemoryAtOsWarning = 0;
};

struct BatteryProfiler {
  /// 0 to 100.
  static float GetCurrentBatteryPercent();
};

}  // namespace Vantor
