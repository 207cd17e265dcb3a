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

  /// If its texture is missing, there is a warning, and images show the sprite as a plain area.
  std::unique_ptr<Sprite> Build(std::string_view name, const AssetFinder& find_asset) const;
};

}  // namespace Pellix::inline Platform
