#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/bytes.h"

namespace Pellix::inline Platform {

/// Downloaded bundle files, kept between runs. A bundle goes by the part of its address behind the
/// version folder, without query or regard to case, so that neither another server nor another
/// access token makes it a stranger. There is one version of each.
class BundleCache {
 public:
  /// Exactly this version.
  static bool Has(std::string_view address, int version);
  static std::string GetPath(std::string_view address, int version);
  /// Replaces other versions, and drops what has not been used for the longest time where the cache
  /// would grow beyond its limit. Any thread; throws `FileError`.
  static void Write(std::string_view address, int version, ByteView content);
  /// For a file that turned out to be damaged.
  static void Remove(std::string_view address, int version);
  /// The bundle has been of use: it will not be the next to go.
  static void Touch(std::string_view address, int version);
  static int64_t GetSizeBytes();
  /// No limit at first.
  static void SetMaxBytes(int64_t bytes);
};

}  // namespace Pellix::inline Platform
