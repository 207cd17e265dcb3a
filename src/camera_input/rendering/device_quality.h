#pragma once

#include <cstdint>
#include <string>

#include "core/vantor.h"
#include "platform/rendering/screen.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(CombineMode, None, StaticEngine);

/// How well this device draws: what its row of the sheet `DeviceLOD` and the game's constants
/// allow.
struct DeviceQuality {
  static constexpr int AUTOMATIC_TIER = -1;
  static constexpr int TIER_COUNT = 4;

  /// Reads the tier's row, or for the automatic one that of the device's model, and sets the
  /// engine up with it.
  static DeviceQuality Apply(int tier);
  /// Draws the picture in that many pixels, or if it has too few or another shape than the window,
  /// in those of the window. Returns which.
  static Resolution SetScreenResolution(Resolution wanted);
  /// The best tier that is cheaper than what the engine draws now.
  static int GetNextLowestTier();
  /// As the sheet `DeviceLODMap` spells it.
  static std::string GetDeviceModelId();
  /// The highest level of detail that shaders may have; below 0 there is no limit.
  void SetShaderLod(int32_t lod) const;
  /// Writes what the machine can do, and all of the below, into the log.
  void LogDeviceSupport() const;

  std::string DeviceLodId;
  bool ColorCorrectionEnabled = false;
  bool BloomEnabled = false;
  bool ShaderLodEnabled = false;
  bool DamageableBatchingEnabled = false;
  CombineMode BatchCombineMode = CombineMode::None;
  float WorldCullingDistance = 0;
  /// Parts of effects and maps that ask for more are left out.
  int32_t VfxQuality = 0;
  /// The resolution at which the picture is rendered.
  Resolution ScreenResolution;
};

}  // namespace Vantor
