/*
 * Keeps the current level and a changeable copy of its settings, taken from a constant table.
 * `SetLevel` copies a whole row, so it overwrites changes made through `Get`. Such changes affect
 * neither the table nor the level's index.
 */
#include "platform/rendering/quality_settings.h"

#include <iterator>

namespace Pellix::inline Platform {

namespace {

struct Level {
  std::string_view Name;
  QualitySettings Settings;
};

constexpr Level kLevels[] = {
    {"low_quality_tier", {1, ShadowQuality::Disable, ShadowResolution::Low, 1}},
    {"medium_quality_tier", {0, ShadowQuality::HardOnly, ShadowResolution::Low, 1}},
    {"high_quality_tier", {0, ShadowQuality::All, ShadowResolution::High, 2}},
    {"ultra_quality_tier", {0, ShadowQuality::All, ShadowResolution::High, 4}},
};
// An index into `kLevels`, here of "high_quality_tier".
constexpr int kFirstLevel = 2;

int current_level = kFirstLevel;
QualitySettings settings = kLevels[kFirstLevel].Settings;

}  // namespace

QualitySettings& QualitySettings::Get() { return settings; }

std::vector<std::string> QualitySettings::GetNames() {
  std::vector<std::string> names;
  for (const Level& level : kLevels) names.emplace_back(level.Name);
  return names;
}

int QualitySettings::GetLevel() { return current_level; }

void QualitySettings::SetLevel(int level) {
  // Checked before both assignments, so that an invalid index can't separate the level from its
  // settings.
  if (level < 0 || level >= static_cast<int>(std::size(kLevels))) return;
  current_level = level;
  settings = kLevels[level].Settings;
}

void QualitySettings::Start() { SetLevel(kFirstLevel); }

}  // namespace Pellix::inline Platform
