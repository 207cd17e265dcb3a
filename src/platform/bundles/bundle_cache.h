#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

class BundleFile;

/// Downloaded bundle files, kept between runs; the process may die at any moment. A bundle goes by
/// its path on the server, which in an address follows the folder that is a number, without query
/// or regard to case: neither another server nor another access token makes it a stranger. There is
/// one version of each.
///
/// For any thread. `Open` and `Write` take long for large files. Disk errors are only warnings on
/// the console, since they cost no more than another download.
class BundleCache {
 public:
  /// Exactly this version. The file is not checked.
  static bool Has(std::string_view address, int version);
  /// Null if it is not there. A damaged file is removed, and is then not there.
  static std::shared_ptr<const BundleFile> Open(std::string_view address, int version);
  /// Replaces other versions, and drops what has not been opened for the longest time where the
  /// cache would grow beyond its limit. False if the file is not kept.
  static bool Write(std::string_view address, int version, ByteView content);

  /// Drops what exceeds the limit now, and what a killed process has left half written. There is no
  /// limit at first.
  static void SetMaxBytes(int64_t bytes);
  static int64_t GetSizeBytes();
  /// Whether a bundle of this size would push out no other.
  static bool HasRoomFor(int64_t bytes);
  /// Always within the cache's folder, whatever the address.
  static std::string GetPath(std::string_view address, int version);

 private:
  friend class Application;
  static void Stop();
};

}  // namespace Pellix::inline Platform
