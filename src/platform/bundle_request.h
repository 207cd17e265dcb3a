#pragma once

#include <optional>
#include <string>

#include "platform/bundle.h"
#include "platform/routine.h"
#include "platform/web_request.h"

namespace Pellix::inline Platform {

/// One bundle on its way: from a local file, from the cache or from the web; used once. Destroying
/// the request cancels it.
class BundleRequest {
 public:
  /// With a version other than 0 the cache is asked first and keeps what is downloaded.
  BundleRequest(std::string address, int version);
  BundleRequest(const BundleRequest&) = delete;
  BundleRequest& operator=(const BundleRequest&) = delete;
  ~BundleRequest() { done_.Finish(false); }

  void SetHeader(std::string_view name, std::string_view value);
  void SetLowPriority();
  /// Only puts the bundle into the cache and opens nothing.
  void SetCacheOnly() { is_cache_only_ = true; }

  Operation Send();

  /// Empty exactly when the request has succeeded.
  const std::string& GetError() const { return error_; }
  /// Of the web server, if one was asked.
  int64_t GetStatusCode() const { return status_code_; }
  const Ref<Bundle>& GetBundle() const { return bundle_; }

 private:
  Routine Run();
  void Finish(std::string error);

  std::string address_;
  int version_;
  bool is_cache_only_ = false;
  WebRequest download_;
  std::string error_;
  int64_t status_code_ = 0;
  Ref<Bundle> bundle_;
  Operation done_;
  OwnedRoutine routine_;
};

}  // namespace Pellix::inline Platform
