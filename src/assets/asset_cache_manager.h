#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "core/web/iweb_manager.h"

namespace Pellix {

class AssetManager;

/// Tells what can be loaded without a download: shipped files, and bundles that are in the cache.
class AssetCacheManager {
 public:
  /// `asset_manager` must outlive this object.
  explicit AssetCacheManager(const AssetManager* asset_manager) : assets_(asset_manager) {}

  /// `version`: by default the content server's current one.
  bool IsCached(std::string_view asset_name, std::optional<int32_t> version = std::nullopt) const;
  /// `asset_name`: a bundle's file name. For other assets, dependencies are ignored.
  bool IsAssetAndDependenciesCached(std::string_view asset_name) const;
  /// `bundle_path` may be a URL. Always true for shipped bundles.
  static bool IsVersionCached(std::string_view bundle_path, int32_t version,
                              WebAssetLocation location);

 private:
  const AssetManager* assets_;
};

}  // namespace Pellix
