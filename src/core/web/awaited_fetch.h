#pragma once

#include <string>

#include "core/web/iweb_manager.h"

namespace Pellix {

/// A fetch that a routine can wait for: `AwaitedFetch fetch(web, {.Url = url}); co_await
/// fetch.Done;`. Destroying this object cancels the fetch.
class AwaitedFetch {
 public:
  /// `order.OnFetch` is overwritten.
  AwaitedFetch(IWebManager& web_manager, FetchOrder order) {
    order.OnFetch = [this](WebAsset asset, const std::string& error, bool is_lost) {
      Asset = std::move(asset);
      Error = error;
      IsLost = is_lost;
      Done.Finish(error.empty());
    };
    fetch_ = OwnedRoutine(web_manager.Fetch(std::move(order)));
  }
  AwaitedFetch(const AwaitedFetch&) = delete;
  AwaitedFetch& operator=(const AwaitedFetch&) = delete;

  Operation Done;
  WebAsset Asset;
  std::string Error;
  bool IsLost = false;

 private:
  OwnedRoutine fetch_;
};

}  // namespace Pellix
