#pragma once

#include <map>
#include <string>

namespace Vantor::inline Loading {

/// Lists the content server's bundles that the program ships with. The content builder writes this
/// list: the CRC-32 of each file by the file's name.
struct EmbeddedAssetsManifest {
  using Files = std::map<std::string, std::string>;

  /// Empty if the program ships without a valid list.
  static EmbeddedAssetsManifest Load();

  Files ArtAssets;
  Files MapAssets;
  Files ScriptAssets;
  Files BehaviorAssets;
};

}  // namespace Vantor::inline Loading
