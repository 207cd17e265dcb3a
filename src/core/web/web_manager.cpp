/*
 * Routes each order to one of two fetch managers by its location, and combines both for queries
 * and cancelling. Each of them has its own list of active requests and its own record of an
 * outage, so silence from the web server doesn't affect the fetching of local files.
 */
#include "core/web/web_manager.h"

namespace Pellix {

WebManager::WebManager(Behaviour* host)
    : streaming_assets_(host, "WWW", false), web_server_(host, "EngineWebRequest", true) {}

void WebManager::SetWebCachingManager(IWebManager* manager) {
  caching_manager_ = manager;
  streaming_assets_.SetWebCachingManager(manager);
  web_server_.SetWebCachingManager(manager);
}

RoutineHandle WebManager::Fetch(FetchOrder order) {
  if (on_fetch_requested_ && order.Form.empty() && order.Headers.empty()) {
    // Must run before the order is moved into the chosen manager below.
    on_fetch_requested_(order.Location, order.Url, order.Version);
  }
  const bool is_local = order.Location == WebAssetLocation::StreamingAssets;
  return (is_local ? streaming_assets_ : web_server_).Fetch(std::move(order));
}

bool WebManager::IsFetching(const std::string& url) const {
  return streaming_assets_.IsFetching(url) || web_server_.IsFetching(url);
}
int WebManager::GetActiveRequestsCount() const {
  return streaming_assets_.GetActiveRequestsCount() + web_server_.GetActiveRequestsCount();
}
void WebManager::CancelAll() {
  streaming_assets_.CancelAll();
  web_server_.CancelAll();
}

}  // namespace Pellix
