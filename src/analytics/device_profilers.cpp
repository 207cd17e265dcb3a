/*
 * Reads memory and battery figures from the platform and converts them to megabytes and percent,
 * with memory limits that scale with the device.
 */
#include "analytics/device_profilers.h"

#include "core/utils/math_utils.h"
#include "core/vantor.h"
#include "platform/device/plugin_activity.h"
#include "platform/device/system_info.h"
#include "platform/system/memory.h"

namespace Vantor {

float MemoryProfiler::GetSystemMemoryMB() {
  return static_cast<float>(Memory::GetPssSlow()) / (1024 * 1024);
}

std::string MemoryProfiler::GetMemoryInfoDetails() {
  return PluginActivity::GetInstance().GetMemoryInfoDetails();
}

float MemoryProfiler::GetTargetMemorySize() {
  // With 4000 MB in the device the target is 1200 MB, and the maximum below is 1600 MB.
  return static_cast<float>(SystemInfo::GetSystemMemoryMb()) * TARGET_MEMORY_THRESHOLD;
}

float MemoryProfiler::GetMaxMemorySize() {
  return static_cast<float>(SystemInfo::GetSystemMemoryMb()) * MAX_MEMORY_THRESHOLD;
}

int32_t MemoryProfiler::GetTargetUsedMemoryPercentage(float used) {
  return MathUtils::NormalizeValue(used, GetTargetMemorySize(), 100.0F);
}

float BatteryProfiler::GetCurrentBatteryPercent() {
  // The plugin's value is scaled by 100, so 0.5 becomes 50.
  return PluginActivity::GetInstance().GetBatteryPercent() * 100;
}

}  // namespace Vantor
