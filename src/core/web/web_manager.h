#pragma once

#include "core/web/fetch_manager.h"

namespace Pellix {

/// The program's web manager: local assets take one road, everything else the other.
class WebManager final : public IWebManager {
 public:
  explicit WebManager(Behaviour* host);

  /// Called before every fetch that sends neither a form nor headers.
  void SetOnFetchRequested(OnFetchRequestedDelegate hook) { on_fetch_requested_ = std::move(hook); }
  /// Lent; null for none. Bundles that it is downloading are not downloaded again meanwhile.
  void SetWebCachingManager(IWebManager* manager);
  IWebManager* GetWebCachingManager() const { return caching_manager_; }

  RoutineHandle Fetch(FetchOrder order) override;
  bool IsFetching(const std::string& url) const override;
  int GetActiveRequestsCount() const override;
  void CancelAll() override;

 private:
  AssetFetchManager streaming_assets_;
  AssetFetchManager web_server_;
  IWebManager* caching_manager_ = nullptr;
  OnFetchRequestedDelegate on_fetch_requested_;
};

}  // namespace Pellix
