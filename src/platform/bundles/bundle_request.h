#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/bundles/bundle.h"
#include "platform/scenes/routine.h"
#include "platform/web/web_request.h"

namespace Pellix::inline Platform {

/// One bundle on its way: from a local file, from the cache or from the web; used once. No byte of
/// it is touched on the main thread. Destroying the request cancels it.
class BundleRequest {
 public:
  /// `address`: a URL, or a path without scheme. With a version other than 0 the cache is asked
  /// first and keeps what is downloaded.
  BundleRequest(std::string address, int version);
  BundleRequest(const BundleRequest&) = delete;
  BundleRequest& operator=(const BundleRequest&) = delete;
  ~BundleRequest() { done_.Finish(false); }

  void SetHeader(std::string_view name, std::string_view value);
  void SetLowPriority();
  /// Only puts the bundle into the cache: there will be none to open.
  void SetCacheOnly() { is_cache_only_ = true; }

  Operation Send();

  /// Empty exactly when the request has succeeded.
  const std::string& GetError() const { return error_; }
  /// Whether it has failed because no web server has answered, or not to the end.
  bool IsLost() const { return download_.IsLost(); }
  /// Of the web server, if one was asked.
  int64_t GetStatusCode() const { return download_.GetStatusCode(); }
  /// Opens what has arrived, for the caller to destroy; null if nothing has.
  Ref<Bundle> OpenBundle() const;

 private:
  using File = std::shared_ptr<const BundleFile>;

  /// Filled in the background, and read when that is done.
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
  bool is_cache_only_ = false;
  WebRequest download_;
  std::string error_;
  std::shared_ptr<Result> result_ = std::make_shared<Result>();
  Operation done_;
  OwnedRoutine routine_;
};

}  // namespace Pellix::inline Platform
