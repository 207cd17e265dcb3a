#include "core/web/web_manager.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "platform/behaviour.h"

namespace Pellix {

/// Counts a request from its sending to its end, however the routine that waits for it ends.
class FetchManager::ActiveRequest {
 public:
  ActiveRequest(std::vector<std::string>& urls, const std::string& url) : urls_(urls), url_(url) {
    urls_.push_back(url);
  }
  ActiveRequest(const ActiveRequest&) = delete;
  ActiveRequest& operator=(const ActiveRequest&) = delete;
  ~ActiveRequest() { urls_.erase(std::ranges::find(urls_, url_)); }

 private:
  std::vector<std::string>& urls_;
  std::string url_;
};

RoutineHandle FetchManager::Fetch(FetchOrder order) {
  std::erase_if(fetches_, [](const RoutineHandle& fetch) { return !fetch.IsRunning(); });
  const RoutineHandle fetch = host_->StartRoutine(Run(std::move(order)));
  fetches_.push_back(fetch);
  return fetch;
}

bool FetchManager::IsFetching(const std::string& url) const {
  return std::ranges::find(active_urls_, url) != active_urls_.end();
}

void FetchManager::CancelAll() {
  for (const RoutineHandle& fetch : std::exchange(fetches_, {})) host_->StopRoutine(fetch);
}

Routine FetchManager::Run(FetchOrder order) {
  const std::string name = WebUtils::WithoutQuery(order.Url);
  WebAsset asset;
  std::string error = order.Url.empty() ? "Invalid url" : "";
  for (int retry = 0; !order.Url.empty(); retry++) {
    while (GetActiveRequestsCount() >= WebUtils::MAX_CONNECTIONS) co_await NextFrame();
    {
      const ActiveRequest active(active_urls_, order.Url);
      WebRequest request = CreateRequest(order);
      const Operation sent = request.Send();
      co_await sent;
      error = request.GetError();
      if (error.empty()) {
        asset = TakeAsset(order, request);
        if (asset.index() == 0) {
          error = Format("Extraction error, response code = {0}", request.GetStatusCode());
        }
      }
    }
    if (error.empty()) break;
    if (retry == WebUtils::DEFAULT_MAX_RETRIES) {
      Debug::LogErrorFormat("{0}: Failed to fetch asset {1} after {2} retries", name_, name, retry);
      break;
    }
    co_await Seconds(static_cast<float>(retry + 1) * WebUtils::RETRY_FALLOFF_TIME);
    Debug::LogInfoFormat("{0}: Failed to fetch asset {1} ({2}), attempting retry #{3}", name_, name,
                         error, retry + 1);
  }
  if (asset.index() == 0) {
    Debug::LogErrorFormat("{0}: Failed to fetch asset {1} ({2})", name_, name, error);
  }
  order.OnFetch(std::move(asset), error);
}

WebRequest FetchManager::CreateRequest(const FetchOrder& order) const {
  WebRequest request(order.Form.empty() ? WebRequest::Method::Get : WebRequest::Method::Post,
                     order.Url);
  if (!order.Form.empty()) request.SetForm(order.Form);
  for (const auto& [name, value] : order.Headers) request.SetHeader(name, value);
  if (has_time_limit_) request.SetTimeout(WebUtils::WEB_REQUEST_TIMEOUT);
  return request;
}

WebAsset FetchManager::TakeAsset(const FetchOrder& order, WebRequest& request) {
  if (order.Type == WebAssetType::StandaloneText) return std::string(request.GetText());
  if (order.Type == WebAssetType::StandaloneBinary) return request.TakeBytes();
  return {};
}

WebManager::WebManager(Behaviour* host)
    : streaming_assets_(host, "WWW", false), web_server_(host, "EngineWebRequest", true) {}

RoutineHandle WebManager::Fetch(FetchOrder order) {
  if (on_fetch_requested_ && order.Form.empty() && order.Headers.empty()) {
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
