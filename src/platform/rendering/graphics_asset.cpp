#include "platform/rendering/graphics_asset.h"

#include <unordered_map>
#include <utility>

#include "platform/scenes/scene.h"

namespace Pellix::inline Platform {

namespace {

std::unordered_map<const GraphicsAsset*, std::unique_ptr<GraphicsAsset>> created;

}  // namespace

void GraphicsAsset::Destroy() {
  EndLife();
  Copy.reset();
  const auto self = created.find(this);
  if (self == created.end()) return;
  // The frame that is being drawn may still read the asset.
  Scene::Bury(std::move(self->second));
  created.erase(self);
}

void CreatedAssets::Keep(std::unique_ptr<GraphicsAsset> asset) {
  const GraphicsAsset* key = asset.get();
  created.emplace(key, std::move(asset));
}

void CreatedAssets::Stop() {
  // Empties the map first: destroying a copy may destroy its original, which searches the map.
  const auto last_assets = std::exchange(created, {});
}

}  // namespace Pellix::inline Platform
