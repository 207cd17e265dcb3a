#include "assets/asset_cache_manager.h"

#include <algorithm>

#include "assets/asset_manager.h"
#include "platform/bundles/bundle_cache.h"

namespace Pellix {

bool AssetCacheManager::IsCached(std::string_view asset_name,
                                 std::optional<int32_t> version) const {
  const auto entry = assets_->GetManifestEntry(asset_name);
  if (!entry) return false;
  if (!version) version = assets_->GetFileInfo(*entry).Version;
  return IsVersionCached(entry->AssetPath, *version, entry->AssetLocation);
}

bool AssetCacheManager::IsAssetAndDependenciesCached(std::string_view asset_name) const {
  return IsCached(asset_name) &&
         std::ranges::all_of(assets_->GetAllDependencyBundleNames(asset_name),
                             [this](const std::string& bundle) { return IsCached(bundle); });
}

bool AssetCacheManager::IsVersionCached(std::string_view bundle_path, int32_t version,
                                        WebAssetLocation location) {
  return location == WebAssetLocation::StreamingAssets || BundleCache::Has(bundle_path, version);
}

}  // namespace Pellix
