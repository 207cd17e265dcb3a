#pragma once

#include <cstdint>
#include <string>

#include "core/vantor.h"
#include "platform/rendering/screen.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(CombineMode, None, StaticEngine);

/// The quality at which this device draws, as its row of the sheet `DeviceLOD` and the game's
/// constants allow.
struct DeviceQuality {
  static constexpr int AUTOMATIC_TIER = -1;
  static constexpr int TIER_COUNT = 4;

  /// Configures the engine by the tier's row or, with `AUTOMATIC_TIER`, by that of the device's
  /// model. Models without a row use the default one.
  static DeviceQuality Apply(int tier);
  /// Renders at the wanted resolution, or at that of the window if the wanted one is too low or has
  /// another aspect ratio. Returns the resolution that is used.
  static Resolution SetScreenResolution(Resolution wanted);
  /// The best tier that is cheaper than the engine's current quality; 0 if there is none.
  static int GetNextLowestTier();
  /// The model's id, as the sheet `DeviceLODMap` spells it.
  static std::string GetDeviceModelId();
  /// `lod`: the highest level of detail that shaders may have; unlimited if negative.
  void SetShaderLod(int32_t lod) const;
  /// Logs the abilities of the machine, and the settings below.
  void LogDeviceSupport() const;

  std::string DeviceLodId;
  bool ColorCorrectionEnabled = false;
  bool BloomEnabled = false;
  bool ShaderLodEnabled = false;
  bool DamageableBatchingEnabled = false;
  CombineMode BatchCombineMode = CombineMode::None;
  float WorldCullingDistance = 0;
  /// Parts of effects and maps that need a higher level are left out.
  int32_t VfxQuality = 0;
  /// The resolution at which the picture is rendered.
  Resolution ScreenResolution;
};

}  // namespace Vantor
