#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// Small files that can be read before any content is available. They are in "resources" of the
/// shipped folder, and are read synchronously.
class Resources {
 public:
  /// `path` is exact and includes the extension; none if the file is missing.
  static std::optional<Bytes> LoadBytes(std::string_view path);
  static std::optional<std::string> LoadText(std::string_view path);
};

}  // namespace Pellix::inline Platform
