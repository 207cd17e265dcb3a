#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/bundles/bundle.h"
#include "platform/scenes/routine.h"
#include "platform/web/web_request.h"

namespace Pellix::inline Platform {

/// Gets one bundle from a local file, the cache or the web, and can be sent once. Reads and checks
/// the bundle in the background. Destroying the request cancels it.
class BundleRequest {
 public:
  /// `address`: a URL or a local path. For a URL with a version other than 0, the cache is asked
  /// first and keeps what is downloaded. `crc`: the CRC-32 of this version, or 0 if it is unknown.
  /// A download with another CRC-32 is a different version: it is delivered, but not cached.
  BundleRequest(std::string address, int version, uint32_t crc = 0);
  BundleRequest(const BundleRequest&) = delete;
  BundleRequest& operator=(const BundleRequest&) = delete;
  ~BundleRequest() { done_.Finish(false); }

  void SetHeader(std::string_view name, std::string_view value);
  void SetLowPriority();
  /// Only stores the bundle in the cache: `OpenBundle` will return null.
  void SetCacheOnly() { is_cache_only_ = true; }

  Operation Send();

  /// Empty if the request has succeeded.
  const std::string& GetError() const { return error_; }
  /// Whether the request has failed because the web server didn't answer, or not completely.
  bool IsLost() const { return download_.IsLost(); }
  /// The HTTP status of the web server's response; 0 without one.
  int64_t GetStatusCode() const { return download_.GetStatusCode(); }
  /// Opens the received bundle, which the caller must destroy; null if there is none.
  Ref<Bundle> OpenBundle() const;

 private:
  using File = std::shared_ptr<const BundleFile>;

  /// Written by a background task, and not read before the task has finished.
  struct Result {
    bool IsSound = false;
    File Kept;
  };

  Routine Run();
  /// Creates the result in the background; `make` returns null for an invalid bundle.
  Operation Prepare(std::function<File()> make) const;
  void Finish(std::string error);

  std::string address_;
  int version_;
  uint32_t crc_;
  bool is_cache_only_ = false;
  WebRequest download_;
  std::string error_;
  std::shared_ptr<Result> result_ = std::make_shared<Result>();
  Operation done_;
  OwnedRoutine routine_;
};

}  // namespace Pellix::inline Platform
