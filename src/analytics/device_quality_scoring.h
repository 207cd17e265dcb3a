#pragma once

#include <cstdint>
#include <optional>

namespace Vantor {

/// How demanding the current graphics settings are, in points of the sheet `DeviceQualityScoring`.
struct DeviceQualityScores {
  int32_t Fps = 0;
  int32_t Memory = 0;
  int32_t Combined = 0;

  /// None before `RenderingManager` and `HomeMenusManager` exist, or if `Fps` or `Memory` is 0.
  static std::optional<DeviceQualityScores> Get();
};

}  // namespace Vantor
