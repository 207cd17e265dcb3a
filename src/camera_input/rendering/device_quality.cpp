/*
 * Chooses a row of quality settings for this machine and applies it to the engine. `Apply` takes
 * the row of a chosen tier, else the device's own, else the default one; game constants can switch
 * several of its features off. The result records what was chosen, including the resolution that
 * `SetScreenResolution` accepted. Refused values are logged and replaced, so that the game can go
 * on.
 */
#include "camera_input/rendering/device_quality.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "game/game_utils.h"
#include "platform/device/system_info.h"
#include "platform/math/numbers.h"
#include "platform/rendering/graphics_device.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/shader.h"
#include "platform/text/text.h"

namespace Vantor {
namespace {

// The index is the tier. `GetNextLowestTier` walks down this list, so it must stay ordered from
// the lowest quality to the highest.
constexpr std::string_view kTierRows[DeviceQuality::TIER_COUNT] = {
    "low_quality_tier", "medium_quality_tier", "high_quality_tier", "ultra_quality_tier"};
constexpr std::string_view kDefaultDevice = "android_default";
constexpr int32_t kUnlimited = std::numeric_limits<int32_t>::max();
constexpr int kMinimumScreenHeight = 400;

const Row& GetLodRow(std::string_view uid) {
  return Service::GetContentDatabase().GetRow(SheetId::DeviceLOD, uid);
}

/// Empty if the content has no row for this machine.
std::string FindDeviceRow() {
  const ContentDatabase& content = Service::GetContentDatabase();
  std::string model = DeviceQuality::GetDeviceModelId();
  // Content may give a machine without a graphics card a row of its own.
  const std::string without_card = model + " (software)";
  if (GraphicsDevice::Get().IsSoftware && content.HasUid(SheetId::DeviceLODMap, without_card)) {
    model = without_card;
  }
  // A model without an entry in the map stands for itself, so a row may also be named directly
  // after the model.
  const std::string_view row =
      content.GetString(model, DeviceLODMapColumnId::DeviceLodEntry, model);
  return std::string(GetLodRow(row).Exists() ? row : "");
}

/// -1 if the row names none of the engine's levels.
int FindQualityLevel(std::string_view row) {
  const std::vector<std::string> names = QualitySettings::GetNames();
  const auto found = std::find(names.begin(), names.end(),
                               GetLodRow(row).GetString(DeviceLODColumnId::QualityProfile, ""));
  return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

void SetQualityProfile(std::string_view row) {
  const int level = FindQualityLevel(row);
  const std::string_view name = GetLodRow(row).GetString(DeviceLODColumnId::QualityProfile, "");
  // A missing name or "default" asks for the default device's level on purpose, so neither is
  // worth a warning.
  if (level < 0 && !name.empty() && !Text::EqualsIgnoreCase(name, "default")) {
    Debug::LogWarningFormat("Quality profile \"{0}\" not found", name);
  }
  QualitySettings::SetLevel(level >= 0 ? level : FindQualityLevel(kDefaultDevice));
}

void SetShadows(int32_t shader_lod) {
  const int32_t threshold = GameUtils::GetGameConstantAsInt("SHADOW_LOD_THRESHOLD");
  // Without a positive threshold, the shadows stay as the quality level has set them.
  if (threshold <= 0) return;
  // With a threshold of 200, a shader LOD of 300 gives shadows and 150 doesn't. A row without a
  // value passes -1 and gets none.
  const bool has_shadows = shader_lod >= threshold;
  QualitySettings& settings = QualitySettings::Get();
  settings.Shadows = has_shadows ? ShadowQuality::HardOnly : ShadowQuality::Disable;
  settings.ShadowSize = has_shadows ? ShadowResolution::High : ShadowResolution::Low;
}

/// 1 to 3, to compare machines in the log.
int GetHardwareTier(const GraphicsDevice& device) {
  return device.IsSoftware ? 1 : device.SupportsComputeShaders ? 3 : 2;
}

// Returns the current resolution, so that callers can use the result in place of the refused one.
Resolution RefuseResolution(const std::string& reason) {
  Debug::LogErrorFormat("{0}\nDevice: {1}, Current resolution: {2}x{3}", reason,
                        DeviceQuality::GetDeviceModelId(), Screen::GetWidth(), Screen::GetHeight());
  return Screen::GetCurrentResolution();
}

/// Always has the window's aspect ratio. Only a device's own row may ask for more pixels than the
/// window has. The row's height applies to the shorter side, since text in a tall window would
/// otherwise be too coarse to read.
Resolution ChooseResolution(std::string_view row, bool is_device_specific) {
  const Resolution whole = Screen::GetCurrentResolution();
  const int32_t height = GetLodRow(row).GetInt(DeviceLODColumnId::ForceScreenHeight, -1);
  // -1 stands for a row without a height, which is no error, unlike 0 or other negative values.
  if (height == -1 || !GameUtils::GetGameConstantAsBool("RESOLUTION_CHANGE_ENABLED")) return whole;
  if (height <= 0) {
    return RefuseResolution(Format("Invalid ForceScreenHeight for DeviceLOD ID: {0}", row));
  }
  const int shorter = std::min(whole.Width, whole.Height);
  if (height > shorter && !is_device_specific) return whole;
  // For a height of 720, a window of 1920 x 1080 gives 1280 x 720, and one of 1080 x 1920 gives
  // 720 x 1280.
  const double scale = 1.0 * height / shorter;
  return {static_cast<int>(Numbers::RoundHalfEven(whole.Width * scale)),
          static_cast<int>(Numbers::RoundHalfEven(whole.Height * scale))};
}

}  // namespace

DeviceQuality DeviceQuality::Apply(int tier) {
  // Any number outside the range, such as -1, means that the device decides.
  const bool is_chosen = tier >= 0 && tier < TIER_COUNT;
  const std::string device_row = is_chosen ? "" : FindDeviceRow();
  std::string uid = device_row;
  if (uid.empty()) uid = is_chosen ? kTierRows[tier] : kDefaultDevice;

  using Columns = DeviceLODColumnId;
  const Row& row = GetLodRow(uid);
  const auto is_on = GameUtils::GetGameConstantAsBool;
  // A negative value or 1 selects the engine's static batching, and other values select none.
  const int32_t combine_mode = GameUtils::GetGameConstantAsInt("BATCH_COMBINE_MODE");
  DeviceQuality quality = {
      .DeviceLodId = uid,
      .ColorCorrectionEnabled =
          is_on("COLOR_CORRECTION_ENABLED") && row.GetBool(Columns::ColorCorrection),
      .BloomEnabled = is_on("BLOOM_ENABLED") && row.GetBool(Columns::Bloom),
      .ShaderLodEnabled = is_on("SHADER_LOD_ENABLED"),
      .DamageableBatchingEnabled =
          is_on("BATCH_DAMAGEABLES_ENABLED") && row.GetBool(Columns::DamageableBatching, true),
      .BatchCombineMode =
          combine_mode < 0 || combine_mode == 1 ? CombineMode::StaticEngine : CombineMode::None,
      .WorldCullingDistance = GameUtils::GetGameConstantAsFloat("CAM_DEFAULT_CULL_DISTANCE"),
      .VfxQuality = row.GetInt(Columns::VfxQuality, kUnlimited),
      .ScreenResolution = ChooseResolution(uid, !device_row.empty()),
  };

  // The level comes first, so that the row's texture limit and the shadows below override what it
  // sets.
  SetQualityProfile(uid);
  if (const int32_t limit = row.GetInt(Columns::MasterTextureLimit, -1); limit >= 0) {
    QualitySettings::Get().MasterTextureLimit = limit;
  }
  const int32_t shader_lod = row.GetInt(Columns::ShaderLOD, -1);
  SetShadows(shader_lod);
  // Checked here because `SetShaderLod` would log a warning if switching is off.
  if (quality.ShaderLodEnabled) quality.SetShaderLod(shader_lod);
  // The wanted resolution may be refused, so the field is overwritten with the one really
  // requested.
  quality.ScreenResolution = SetScreenResolution(quality.ScreenResolution);
  return quality;
}

Resolution DeviceQuality::SetScreenResolution(Resolution wanted) {
  constexpr double kTolerance = 0.001;
  const Resolution whole = Screen::GetCurrentResolution();
  // This is the difference between the horizontal and the vertical scale. Rounding to whole pixels
  // must pass: in a window of 1920 x 1080, 1281 x 720 differs by about 0.0005, while 1300 x 720
  // differs by about 0.01 and is refused.
  const double stretch = static_cast<double>(wanted.Width) / whole.Width -
                         static_cast<double>(wanted.Height) / whole.Height;
  const bool is_whole = wanted.Width == whole.Width && wanted.Height == whole.Height;
  // The window's own size is accepted even below the minimum, since there is nothing better to
  // fall back on.
  if (!is_whole && wanted.Height < kMinimumScreenHeight) {
    wanted = RefuseResolution(Format("New screen height too low: {0}", wanted.Height));
  } else if (std::abs(stretch) > kTolerance) {
    wanted = RefuseResolution(
        Format("New resolution would change aspect ratio: {0}x{1}", wanted.Width, wanted.Height));
  }
  Screen::RequestResolution(wanted.Width, wanted.Height);
  return wanted;
}

void DeviceQuality::SetShaderLod(int32_t lod) const {
  if (!ShaderLodEnabled) return Debug::LogWarning("Shader LOD switching is not supported");
  // A negative LOD, as from a row without a value, lifts the limit.
  Shader::SetMaximumLod(lod < 0 ? kUnlimited : lod);
}

// Finds the highest tier whose quality level is below the current one, or 0 if there is none. If
// the tiers have the levels 0 to 3 and the current level is 2, tiers 3 and 2 are passed over and
// the result is 1.
int DeviceQuality::GetNextLowestTier() {
  int tier = TIER_COUNT - 1;
  while (tier > 0 && FindQualityLevel(kTierRows[tier]) >= QualitySettings::GetLevel()) tier--;
  return tier;
}

// Lower case and without dots, so "Model X.5" becomes "model x5". The ids in the device map must
// be written in this form to be found.
std::string DeviceQuality::GetDeviceModelId() {
  std::string id = Text::ToLower(SystemInfo::GetDeviceModel());
  std::erase(id, '.');
  return id;
}

// The first entry describes the machine, the second the settings in this object. The quality
// level, the maximum LOD and the screen size are read from the engine at the time of the call, so
// they can differ from what `Apply` set.
void DeviceQuality::LogDeviceSupport() const {
  const GraphicsDevice& device = GraphicsDevice::Get();
  Debug::LogInfoFormat(
      "System Info\nDevice model: {0}\nGPU name: {1}\nMax texture size: {2}\nGPU memory: {3} mb\n"
      "System memory: {4} mb\nGraphics multithreading: {5}\nShader level: {6}\n"
      "Shader hardware tier: {7}\nShader maximum LOD: {8}\n3D textures supported: {9}\n"
      "Compute shaders supported: {10}\nImage effects supported: {11}\n"
      "Screen resolution: {12} x {13}\n",
      SystemInfo::GetDeviceModel(), device.Name, device.MaxTextureSize, device.MemoryMb,
      SystemInfo::GetSystemMemoryMb(), device.IsMultithreaded, device.ShaderLevel,
      GetHardwareTier(device), Shader::GetMaximumLod(), device.Supports3DTextures,
      device.SupportsComputeShaders, device.SupportsImageEffects, Screen::GetWidth(),
      Screen::GetHeight());
  Debug::LogInfoFormat(
      "\nDevice LOD Id: {0}\nQuality Level: {1}\nColor Correction Enabled: {2}\nBloom Enabled: "
      "{3}\n"
      "Shader LODs Enabled: {4}\nBatch Combine Mode: {5}\nDamageable Batching Enabled: {6}\n"
      "World Culling Distance: {7}\nVFX LOD: {8}\n",
      DeviceLodId, QualitySettings::GetLevel(), ColorCorrectionEnabled, BloomEnabled,
      ShaderLodEnabled, BatchCombineMode, DamageableBatchingEnabled, WorldCullingDistance,
      VfxQuality);
}

}  // namespace Vantor
