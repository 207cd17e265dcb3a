#pragma once

#include <string_view>

namespace Vantor {

/// Assets that differ from map to map, such as the effect of a splash.
class EnvironmentObjectMappingUtils {
 public:
  /// `mapping_uid` and `map_uid` are rows of the sheets `EnvironmentObjectMapping` and `Maps`.
  /// Empty if the mapping has nothing for the map, or, with an error in the log, if it is invalid.
  static std::string_view GetObjectAssetNameForMap(std::string_view mapping_uid,
                                                   std::string_view map_uid);
  static std::string_view GetObjectAssetNameForCurrentMap(std::string_view mapping_uid);
};

}  // namespace Vantor
