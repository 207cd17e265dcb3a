/*
 * Sorts the list of shipped bundles into four maps by the first folder of each path, keyed by the
 * bare file name; a missing or invalid list leaves them empty.
 */
#include "assets/embedded_assets_manifest.h"

#include "assets/remote_file_manifest.h"
#include "content/configs/constants.h"
#include "platform/scenes/resources.h"

namespace Vantor::inline Loading {

EmbeddedAssetsManifest EmbeddedAssetsManifest::Load() {
  EmbeddedAssetsManifest embedded;
  const auto text = Pellix::Resources::LoadBytes(Constants::EMBEDDED_ASSETS_MANIFEST);
  const auto list = text ? Pellix::RemoteFileManifest::Parse(Pellix::AsText(*text)) : nullptr;
  if (!list) return embedded;
  for (const auto& [path, file] : list->GetFiles()) {
    // A path "k/x/y" has the kind "k" and the file name "y"; without a slash, both are the whole
    // path.
    const std::string kind = path.substr(0, path.find('/'));
    Files& files = kind == Constants::MAPS_SUBDIR        ? embedded.MapAssets
                   : kind == Constants::SCRIPTS_SUBDIR   ? embedded.ScriptAssets
                   : kind == Constants::BEHAVIORS_SUBDIR ? embedded.BehaviorAssets
                                                         : embedded.ArtAssets;
    // `emplace` keeps the first file if two in the same map share a name.
    files.emplace(path.substr(path.rfind('/') + 1), file.Checksum);
  }
  return embedded;
}

}  // namespace Vantor::inline Loading
