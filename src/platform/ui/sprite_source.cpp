/*
 * Turns a bundle's sprite settings into a sprite, with the texture looked up by name.
 */
#include "platform/ui/sprite_source.h"

#include "platform/system/console.h"

namespace Pellix::inline Platform {

std::unique_ptr<Sprite> SpriteSource::Build(std::string_view name,
                                            const AssetFinder& find_asset) const {
  const Ref<Texture> texture = As<Texture>(find_asset(TextureName));
  // Only warns: the sprite is built anyway, with a null texture.
  if (!texture) {
    Console::Write(ConsoleType::Warning, std::string(name) + " lacks the texture " + TextureName);
  }
  // Zero, negative numbers and NaN become 1, as a sprite needs a value above 0.
  return std::make_unique<Sprite>(name, texture, Part, Border,
                                  PixelsPerUnit > 0 ? PixelsPerUnit : 1);
}

}  // namespace Pellix::inline Platform
