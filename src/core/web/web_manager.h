#pragma once

#include "core/web/fetch_manager.h"

namespace Pellix {

/// The program's web manager. It has one fetch manager for local assets, and one for everything
/// else.
class WebManager final : public IWebManager {
 public:
  explicit WebManager(Behaviour* host);

  /// `hook` is called before every fetch that sends neither a form nor headers.
  void SetOnFetchRequested(OnFetchRequestedDelegate hook) { on_fetch_requested_ = std::move(hook); }
  /// Bundles that `manager` is downloading are not downloaded again meanwhile. It is not owned, and
  /// may be null.
  void SetWebCachingManager(IWebManager* manager);
  IWebManager* GetWebCachingManager() const { return caching_manager_; }

  RoutineHandle Fetch(FetchOrder order) override;
  bool IsFetching(const std::string& url) const override;
  int GetActiveRequestsCount() const override;
  void SetPlayerWaiting(bool is_waiting) override { web_server_.SetPlayerWaiting(is_waiting); }
  bool IsPlayerWaitingInVain() const override { return web_server_.IsPlayerWaitingInVain(); }
  void CancelAll() override;

 private:
  AssetFetchManager streaming_assets_;
  AssetFetchManager web_server_;
  IWebManager* caching_manager_ = nullptr;
  OnFetchRequestedDelegate on_fetch_requested_;
};

}  // namespace Pellix
