#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix {

/// Keeps the last manifest between runs. One file holds it together with its path, its version and
/// a checksum, so that these agree even after a crash, and on servers, which store no preferences.
/// Manifests of a version below 1 are not kept. Errors of the disk are logged.
class ManifestFileStorage {
 public:
  /// None unless the stored manifest has this path and version. Empty if the file is damaged.
  static std::optional<Bytes> Read(std::string_view path, int32_t version);
  /// Writes in the background.
  static void Write(std::string_view path, int32_t version, Bytes bytes);
  static void Clear();

  static std::string GetFilePath();
};

}  // namespace Pellix
