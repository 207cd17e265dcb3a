#pragma once

#include <memory>
#include <string_view>

#include "platform/blueprints/setting_value.h"
#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

/// Makes an object out of its data in a bundle; not for bytes and textures. Null, with a line on
/// the console, if the data is damaged.
std::unique_ptr<EngineObject> ReadAsset(AssetKind kind, std::string_view name, ByteView data,
                                        const AssetFinder& find_asset);

}  // namespace Pellix::inline Platform
