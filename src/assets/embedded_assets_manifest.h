#pragma once

#include <map>
#include <string>

namespace Vantor::inline Loading {

/// The bundles of the content server that the program ships with, as the content builder has listed
/// them: the CRC-32 of each file by its name.
struct EmbeddedAssetsManifest {
  using Files = std::map<std::string, std::string>;

  /// Empty if the program ships with no list.
  static EmbeddedAssetsManifest Load();

  Files ArtAssets;
  Files MapAssets;
  Files ScriptAssets;
  Files BehaviorAssets;
};

}  // namespace Vantor::inline Loading
