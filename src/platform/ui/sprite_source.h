#pragma once

#include <memory>
#include <string>
#include <tuple>

#include "platform/blueprints/setting_value.h"
#include "platform/ui/sprite.h"

namespace Pellix::inline Platform {

/// A sprite as a bundle holds it.
struct SpriteSource {
  std::string TextureName = {};
  Rect Part = {};
  SpriteBorder Border = {};
  float PixelsPerUnit = 1;
  static constexpr auto GetFields() {
    return std::tuple(&SpriteSource::TextureName, &SpriteSource::Part, &SpriteSource::Border,
                      &SpriteSource::PixelsPerUnit);
  }

  /// Images show a sprite whose texture is missing as a plain area; the console says so.
  std::unique_ptr<Sprite> Build(std::string_view name, const AssetFinder& find_asset) const;
};

}  // namespace Pellix::inline Platform
