#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/object.h"

namespace Pellix {

class AssetManager;

/// Tells what can be loaded without a download: shipped files, and bundles that are in the cache.
class AssetCacheManager {
 public:
  /// `asset_manager` must outlive this object.
  explicit AssetCacheManager(const AssetManager* asset_manager) : assets_(asset_manager) {}

  bool IsCached(std::string_view asset_name) const;
  /// Together with all bundles that it needs.
  bool IsAssetAndDependenciesCached(std::string_view asset_name) const;

 private:
  const AssetManager* assets_;
};

struct UnusedAssets {
  /// Calls back once the memory of everything that nobody uses any more is free.
  static void Unload(std::function<void()> on_complete);
};

/// Tells observers about a battle's room.
struct ArenaCookie : Object {
  std::string Id;
  std::string Context;
};

/// Tells observers how long a load has taken.
struct TimingCookie : ArenaCookie {
  float ElapsedTime = 0;  // Seconds.
  bool IsCacheMiss = false;
  bool IsPvP = false;
};

}  // namespace Pellix
