#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

class BundleFile;

/// Downloaded bundle files, kept between runs, even if the process is killed. A bundle is
/// identified by its path on the server: the part of its address after the last folder whose name
/// is a number, without the query and regardless of case. So it is also found with the address of
/// another server or with another access token. Only one version of each is kept.
///
/// For any thread. `Open` and `Write` take long for large files. Disk errors are only warnings on
/// the console, since they cost no more than another download.
class BundleCache {
 public:
  /// Whether exactly this version is in the cache. Doesn't check the file.
  static bool Has(std::string_view address, int version);
  /// Null if the bundle is missing or `BundleFile::Map` refuses its file. Removes a damaged file.
  static std::shared_ptr<const BundleFile> Open(std::string_view address, int version);
  /// Replaces other versions, and removes the least recently used bundles if the cache would exceed
  /// its limit. False if the file could not be stored.
  static bool Write(std::string_view address, int version, ByteView content);
  /// False if the last write has failed, as on a full disk.
  static bool IsWritable();

  /// Sets the limit; at first there is none. Removes the least recently used bundles beyond it, and
  /// incomplete files of a killed process.
  static void SetMaxBytes(int64_t bytes);
  static int64_t GetSizeBytes();
  /// Whether a bundle of this size fits without removing others.
  static bool HasRoomFor(int64_t bytes);
  /// Always within the cache's folder, whatever the address.
  static std::string GetPath(std::string_view address, int version);

 private:
  friend class Application;
  static void Stop();
};

}  // namespace Pellix::inline Platform
