#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "assets/asset_manifest.h"

namespace Vantor::inline Loading {

/// The names of the game's content, and its bundles' paths on the content server: one rule for each
/// kind. The bundles' folder is "android" on all platforms.
class ContentLoadingUtils {
 public:
  /// A sheet file, and the bundle that holds it as its only object.
  struct DataFile {
    std::string Name;
    std::string BundlePath;
  };
  static DataFile GetMapAssetPath(std::string_view map_asset_name);
  static DataFile GetScriptPath(std::string_view script_id);
  static DataFile GetBehaviorTreePath(std::string_view tree_id);
  static DataFile GetPlatformQvyBundlePath(std::string_view name);
  /// `kind`: the top folder on the content server, such as "strings".
  static DataFile GetDataFile(std::string_view kind, std::string_view file_name);
  static std::string GetQvyFileWithExtension(std::string_view name);

  /// The path of a bundle of art. Embedded bundles lie at the top of the shipped folder.
  static std::string GetQualityBundlePath(std::string_view bundle_name, bool is_embedded);
  static std::string GetAudioPath(std::string_view name);
  static std::string GetPersistentAssetsPath(std::string_view name);
  /// The path of the list of dependencies between the bundles of art.
  static std::string GetEngineBinaryManifestPath(std::string_view name);
  static bool IsDevAsset(std::string_view asset_name);

  // These functions register assets with the game's asset manager.

  static std::shared_ptr<Pellix::ManifestEntry> AddBinaryToManifest(
      const DataFile& file,
      Pellix::WebAssetLocation location = Pellix::WebAssetLocation::WebServer);
  /// Returns the name under which the tree can be loaded.
  static std::string AddBehaviorTreeToManifest(std::string_view tree_id);
  static std::shared_ptr<Pellix::ManifestEntry> AddUiToManifest(std::string_view bundle_name);
  static std::shared_ptr<Pellix::ManifestEntry> AddAudioToManifest(std::string_view name);

  /// The bundles that the asset's own bundle needs directly.
  static std::span<const std::string> GetDependenciesForAssetName(std::string_view asset_name);
};

}  // namespace Vantor::inline Loading
