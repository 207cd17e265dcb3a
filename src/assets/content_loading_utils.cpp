/*
 * Builds the server paths of the game's bundles from content names and registers them with the
 * asset manager. The path functions only join strings and check nothing on disk or server. The
 * registering functions pass such a path on with the asset type that fits the content: data files
 * are binary objects in a bundle, audio is an object, and UI is a whole bundle. Nothing is loaded
 * here; callers load later by the registered name.
 */
#include "assets/content_loading_utils.h"

#include "assets/asset_manager.h"
#include "content/configs/constants.h"
#include "core/host/service.h"
#include "platform/text/text.h"

namespace Vantor::inline Loading {

using Pellix::AssetManager;
using Pellix::Service;
using Pellix::Text;
using Pellix::WebAssetLocation;
using Pellix::WebAssetType;

/// "KIND/assetbundles/android/NAME"
static std::string GetPath(std::string_view kind, std::string_view name) {
  return std::string(kind) + "/" + Constants::ASSETBUNDLES_SUBDIR + "/" +
         Constants::ASSETBUNDLE_TARGET + "/" + std::string(name);
}

std::string ContentLoadingUtils::GetQvyFileWithExtension(std::string_view name) {
  // Both extensions are appended without a check, so the name must come without them.
  return std::string(name) + Constants::JSON_EXT + Constants::QVY_EXT;
}

ContentLoadingUtils::DataFile ContentLoadingUtils::GetDataFile(std::string_view kind,
                                                               std::string_view file_name) {
  // `Name` lacks the bundle extension: it names the object inside, while the path names the bundle
  // around it.
  return {std::string(file_name), GetPath(kind, file_name) + Constants::ASSETBUNDLE_EXT};
}

ContentLoadingUtils::DataFile ContentLoadingUtils::GetMapAssetPath(
    std::string_view map_asset_name) {
  return GetDataFile(Constants::MAPS_SUBDIR, GetQvyFileWithExtension(map_asset_name));
}

ContentLoadingUtils::DataFile ContentLoadingUtils::GetScriptPath(std::string_view script_id) {
  constexpr std::string_view kFormatted = "-formatted";
  const size_t length = script_id.size();
  // The length is tested first because the subtraction is unsigned: for a shorter id it would
  // wrap, and `substr` would throw.
  const bool is_formatted =
      length >= kFormatted.size() &&
      Text::EqualsIgnoreCase(script_id.substr(length - kFormatted.size()), kFormatted);
  std::string name(script_id);
  // "intro" becomes "intro-formatted", while "intro-Formatted" stays as it is. The scripts'
  // contents manifest has no formatted variant in its name, and is recognized by exact case.
  if (!is_formatted && script_id != Constants::SCRIPT_CONTENTS_MANIFEST) name += kFormatted;
  return GetDataFile(Constants::SCRIPTS_SUBDIR, GetQvyFileWithExtension(name));
}

ContentLoadingUtils::DataFile ContentLoadingUtils::GetBehaviorTreePath(std::string_view tree_id) {
  return GetDataFile(Constants::BEHAVIORS_SUBDIR, GetQvyFileWithExtension(tree_id));
}
ContentLoadingUtils::DataFile ContentLoadingUtils::GetPlatformQvyBundlePath(std::string_view name) {
  return GetDataFile(Constants::ASSETS_SUBDIR, GetQvyFileWithExtension(name));
}

std::string ContentLoadingUtils::GetQualityBundlePath(std::string_view bundle_name,
                                                      bool is_embedded) {
  const std::string file =
      std::string(bundle_name) + Constants::QUALITY_LEVEL_HD_EXT + Constants::ASSETBUNDLE_EXT;
  // An embedded bundle gets the bare file name, as it has no folders; a remote one gets the full
  // path.
  return is_embedded ? file : GetPath(Constants::ASSETS_SUBDIR, file);
}
std::string ContentLoadingUtils::GetAudioPath(std::string_view name) {
  return GetDataFile(Constants::AUDIO_SUBDIR, name).BundlePath;
}
std::string ContentLoadingUtils::GetPersistentAssetsPath(std::string_view name) {
  return GetPath(Constants::ASSETS_SUBDIR, name);
}
std::string ContentLoadingUtils::GetEngineBinaryManifestPath(std::string_view name) {
  return GetPath(Constants::ASSETS_SUBDIR, name);
}

bool ContentLoadingUtils::IsDevAsset(std::string_view asset_name) {
  // `substr` returns what there is, so a name with fewer than four characters is merely unequal.
  // "DEV_map" counts as well.
  return Text::EqualsIgnoreCase(asset_name.substr(0, 4), "dev_");
}

std::shared_ptr<Pellix::ManifestEntry> ContentLoadingUtils::AddBinaryToManifest(
    const DataFile& file, WebAssetLocation location) {
  return Service::GetAssets().AddToManifest(file.Name, file.BundlePath, WebAssetType::BundledBinary,
                                            location);
}
std::string ContentLoadingUtils::AddBehaviorTreeToManifest(std::string_view tree_id) {
  const DataFile file = GetBehaviorTreePath(tree_id);
  AddBinaryToManifest(file);
  // The registered name has the extensions added, so loading by `tree_id` would not find this
  // entry.
  return file.Name;
}
std::shared_ptr<Pellix::ManifestEntry> ContentLoadingUtils::AddUiToManifest(
    std::string_view bundle_name) {
  return Service::GetAssets().AddToManifest(
      bundle_name, GetDataFile(Constants::UI_SUBDIR, bundle_name).BundlePath, WebAssetType::Bundle,
      WebAssetLocation::WebServer);
}
std::shared_ptr<Pellix::ManifestEntry> ContentLoadingUtils::AddAudioToManifest(
    std::string_view name) {
  return Service::GetAssets().AddToManifest(name, GetAudioPath(name), WebAssetType::BundledObject,
                                            WebAssetLocation::WebServer);
}

std::span<const std::string> ContentLoadingUtils::GetDependenciesForAssetName(
    std::string_view asset_name) {
  const AssetManager& assets = Service::GetAssets();
  const auto entry = assets.GetManifestEntry(asset_name);
  // Dependencies are listed by bundle file name, so an asset is first translated to the file that
  // holds it. An unregistered name is taken for a bundle's file name. The span owns nothing, so
  // copy what must outlast a change to the lists.
  return assets.GetDependencyBundleNames(entry ? std::string_view(entry->FileName) : asset_name);
}

}  // namespace Vantor::inline Loading
