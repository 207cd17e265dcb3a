/*
 * Rates the current graphics settings by weights from the content sheet. Each setting is first
 * reduced to a share from 0 to 1, which is then multiplied by one weight for frame rate and
 * another for memory. The rounded products are summed into `Fps` and `Memory`, and `Combined` adds
 * the two after scaling the memory part. The result is none if the managers it reads are absent or
 * a sum is not positive.
 */
#include "analytics/device_quality_scoring.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "camera_input/rendering/rendering_manager.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/logging/debug.h"
#include "device/feature_utils.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/screen.h"
#include "platform/rendering/shader.h"
#include "shared_support/integers.h"

namespace Vantor {

using Portway::SharedUtils::AddSaturated;
using Portway::SharedUtils::MultiplySaturated;

namespace {

int32_t GetValue(std::string_view id) {
  return Service::GetContentDatabase().GetInt(id, DeviceQualityScoringColumnId::Value, 0);
}

/// The position of `value` between `from` and `to`, as 0 to 1. 0 if content gives no range.
float Normalize(int32_t value, int32_t from, int32_t to) {
  if (from == to) return 0;
  // The range may also fall: a texture limit of 1 between 4 and 0 gives (1 - 4) / (0 - 4) = 0.75,
  // so a lower limit scores higher. Subtracting as double keeps extreme values from overflowing
  // `int32_t`.
  const auto share =
      static_cast<float>(double(value) - from) / static_cast<float>(double(to) - from);
  return std::clamp(share, 0.0F, 1.0F);
}

/// Whether the resolution is as high as at the first call. It may have been reduced for speed.
bool IsScreenWhole() {
  static const Resolution kMaximum = Screen::GetCurrentResolution();
  const Resolution now = Screen::GetCurrentResolution();
  return now.Width >= kMaximum.Width && now.Height >= kMaximum.Height;
}

}  // namespace

std::optional<DeviceQualityScores> DeviceQualityScores::Get() {
  const auto& rendering = GameService::GetView().RenderingManager;
  if (!rendering) {
    Debug::LogError(
        "Rendering manager and vfx quality manager must exist to calculate quality scores");
    return std::nullopt;
  }
  // One of the settings is about the menus, which a server does not have.
  if (!GameService::Get().HomeMenusManager) return std::nullopt;

  const QualitySettings& quality = QualitySettings::Get();
  // `Setting` is the first part of the ids in the sheet, so renaming one here detaches it from its
  // weights, which then count as 0. Switches have a share of either 1 or 0.
  const struct {
    const char* Setting;
    float Share;
  } settings[] = {
      {"TEXTURE_QUALITY", Normalize(quality.MasterTextureLimit, GetValue("MAX_TEXTURE_LIMIT"), 0)},
      {"COLOR_CORRECTION", rendering->GetQuality().ColorCorrectionEnabled ? 1.0F : 0},
      {"VFX_QUALITY",
       Normalize(rendering->GetVFXQualityManager().QualityLevel, 0, GetValue("MAX_VFX_QUALITY"))},
      {"SCREEN_RESOLUTION", IsScreenWhole() ? 1.0F : 0},
      {"SHADER_LEVEL", Normalize(Shader::GetMaximumLod(), GetValue("MIN_SHADER_SCORE"),
                                 GetValue("MAX_SHADER_SCORE"))},
      {"SHADOWS", quality.Shadows != ShadowQuality::Disable ? 1.0F : 0},
      {"UI_CACHING", FeatureUtils::CanCacheUI() ? 1.0F : 0},
  };
  DeviceQualityScores scores;
  for (const auto& [setting, share] : settings) {
    // For `TEXTURE_QUALITY` and `_FPS_WEIGHT`, a weight of 10 and a share of 0.75 give 7.5,
    // rounded to 8. Halves go to the even neighbour, so 2.5 becomes 2.
    const auto get_score = [&, share = share, name = std::string(setting)](const char* what) {
      return Numbers::ToInt32(static_cast<float>(
          Numbers::RoundHalfEven(static_cast<float>(GetValue(name + what)) * share)));
    };
    scores.Fps = AddSaturated(scores.Fps, get_score("_FPS_WEIGHT"));
    scores.Memory = AddSaturated(scores.Memory, get_score("_MEM_WEIGHT"));
  }
  if (scores.Fps <= 0 || scores.Memory <= 0) return std::nullopt;
  // With 40 for `Fps`, 30 for `Memory` and a modifier of 2 this gives 100. If the sheet has no
  // modifier, it counts as 0 and `Combined` equals `Fps`.
  scores.Combined =
      AddSaturated(scores.Fps, MultiplySaturated(GetValue("MEMORY_MODIFIER"), scores.Memory));
  return scores;
}

}  // namespace Vantor
