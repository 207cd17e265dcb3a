#include "assets/asset_cache.h"

#include <algorithm>
#include <vector>

#include "assets/asset_manager.h"
#include "core/host/service.h"
#include "platform/behaviour.h"
#include "platform/bundle_cache.h"

namespace Pellix {

bool AssetCacheManager::IsCached(std::string_view asset_name) const {
  const auto entry = assets_->GetManifestEntry(asset_name);
  if (!entry) return false;
  if (entry->AssetLocation == WebAssetLocation::StreamingAssets) return true;
  const auto file = assets_->GetFileInfo(*entry);
  return file && BundleCache::Has(entry->AssetPath, file->Version);
}

bool AssetCacheManager::IsAssetAndDependenciesCached(std::string_view asset_name) const {
  std::vector<std::string> names = {std::string(asset_name)};
  for (size_t i = 0; i < names.size(); i++) {
    if (!IsCached(names[i])) return false;
    for (const std::string& needed : assets_->GetDependencyBundleNames(names[i])) {
      if (std::ranges::find(names, needed) == names.end()) names.push_back(needed);
    }
  }
  return true;
}

static Routine CallNextFrame(std::function<void()> on_complete) {
  // Nothing is left to free: whoever held an asset last has freed it.
  co_await NextFrame();
  on_complete();
}

void UnusedAssets::Unload(std::function<void()> on_complete) {
  Service::GetRoutineFactory().StartRoutine(CallNextFrame(std::move(on_complete)));
}

}  // namespace Pellix
