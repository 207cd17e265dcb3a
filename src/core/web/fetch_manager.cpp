/*
 * Fetches assets in routines that repeat failed requests and at last hand the asset or the error
 * to the order's callback. `Fetch` starts `Run`, which checks the order, waits for a free
 * connection, and in each round sends an attempt made by the derived manager and decides whether
 * to retry. The fetches of a manager share the active requests, the count of responses and the
 * time since the network fell silent, so an answer to one affects how patient the others are.
 */
#include "core/web/fetch_manager.h"

#include <algorithm>
#include <utility>

#include "core/logging/debug.h"
#include "platform/bundles/bundle_request.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/clock.h"

namespace Pellix {

/// Counts a request as active until it ends or the routine that waits for it is stopped.
class FetchManager::ActiveRequest {
 public:
  ActiveRequest(std::vector<const ActiveRequest*>& active, const std::string& url,
                std::unique_ptr<FetchManager::Attempt> attempt)
      : Url(url), Attempt(std::move(attempt)), active_(active) {
    // The list holds this object's address, so the object can't be copied or moved, and the list
    // must outlive it.
    active_.push_back(this);
  }
  ActiveRequest(const ActiveRequest&) = delete;
  ActiveRequest& operator=(const ActiveRequest&) = delete;
  ~ActiveRequest() { std::erase(active_, this); }

  const std::string Url;
  const std::unique_ptr<FetchManager::Attempt> Attempt;

 private:
  std::vector<const ActiveRequest*>& active_;
};

RoutineHandle FetchManager::Fetch(FetchOrder order) {
  std::erase_if(fetches_, [](const RoutineHandle& fetch) { return !fetch.IsRunning(); });
  const RoutineHandle fetch = host_->StartRoutine(Run(std::move(order)));
  fetches_.push_back(fetch);
  return fetch;
}

// False also while a fetch waits for a free connection or pauses before a retry, since the list
// holds requests under way.
bool FetchManager::IsFetching(const std::string& url) const {
  return std::ranges::find(active_, url, &ActiveRequest::Url) != active_.end();
}

bool FetchManager::IsPlayerWaitingInVain() const {
  return is_player_waiting_ && silent_since_ &&
         std::ranges::any_of(fetches_, &RoutineHandle::IsRunning) &&
         std::ranges::none_of(
             active_, [](const ActiveRequest* request) { return request->Attempt->HasResponse(); });
}

void FetchManager::CancelAll() {
  // `exchange` empties the member first, so the loop runs over its own list whatever stopping a
  // routine does to `fetches_`.
  for (const RoutineHandle& fetch : std::exchange(fetches_, {})) host_->StopRoutine(fetch);
}

Routine FetchManager::Run(FetchOrder order) {
  const std::string url = WebUtils::WithoutQuery(order.Url);
  WebAsset asset;
  std::string error = order.Url.empty() ? "Invalid url" : FindFault(order);
  const bool is_possible = error.empty();
  std::optional<float> silent_since;
  int response_count = response_count_;
  int failures = 0;
  bool is_lost = false;
  for (int attempts = 1; is_possible; attempts++) {
    // Nothing is awaited between this check and the adding of the request below, so no other
    // routine can take the free connection.
    while (GetActiveRequestsCount() >= WebUtils::MAX_CONNECTIONS || MustWait(order)) {
      co_await NextFrame();
    }
    const std::string previous_error = std::exchange(error, "");
    {
      // The block ends before the pause, so a fetch that waits for its retry occupies no
      // connection. The asset must be taken inside it, as the attempt dies with it.
      const ActiveRequest active(active_, order.Url, CreateAttempt(order));
      Attempt& attempt = *active.Attempt;
      const Operation sent = attempt.Send();
      co_await sent;
      error = attempt.GetError();
      is_lost = attempt.IsLost();
      if (attempt.HasResponse()) {
        response_count_++;
        if (!is_lost) silent_since_.reset();
      }
      if (error.empty()) asset = attempt.TakeAsset();
    }
    if (is_lost && !silent_since_) silent_since_ = Clock::GetRealTime();
    if (error.empty()) break;

    // Set once and not reset, so the limit runs from the first loss. The common time can be
    // earlier than this fetch's own loss. After a lost attempt there is thus a value for
    // `*silent_since` below.
    if (is_lost && !silent_since) silent_since = silent_since_;
    // Waiting for the network doesn't help while other responses, or parts of this one, arrive.
    const bool is_silent = std::exchange(response_count, response_count_) == response_count_;
    const bool can_wait =
        is_lost &&
        (order.Patience == Patience::UntilAnswered || (is_player_waiting_ && is_silent) ||
         Clock::GetRealTime() - *silent_since < WebUtils::LONGEST_SILENCE);
    // Failures that can be waited out aren't counted. With a limit of 3, the fourth counted
    // failure would end the fetch.
    if (!can_wait && ++failures > WebUtils::DEFAULT_MAX_RETRIES) {
      Debug::LogErrorFormat("{0}: Failed to fetch asset {1} after {2} retries", name_, url,
                            attempts - 1);
      break;
    }
    co_await Seconds(std::min(static_cast<float>(attempts) * WebUtils::RETRY_FALLOFF_TIME,
                              WebUtils::LONGEST_PAUSE));
    // Each error is logged only once in a row, since an outage may last for hours.
    if (error == previous_error) continue;
    Debug::LogInfoFormat("{0}: Failed to fetch asset {1} ({2}), attempting retry #{3}", name_, url,
                         error, attempts);
  }
  // An attempt can succeed and yet give no asset, as `BundleAttempt` does when its bundle can't be
  // opened. Then `error` is empty, so the asset itself is tested.
  if (ExpectsAsset() && asset.index() == 0) {
    Debug::LogErrorFormat("{0}: Failed to fetch asset {1} ({2})", name_, url, error);
  }
  order.OnFetch(std::move(asset), error, is_lost);
}

namespace {

class BodyAttempt final : public FetchManager::Attempt {
 public:
  BodyAttempt(const FetchOrder& order, bool has_time_limit)
      : type_(order.Type),
        request_(order.Form.empty() ? WebRequest::Method::Get : WebRequest::Method::Post,
                 order.Url) {
    if (!order.Form.empty()) request_.SetForm(order.Form);
    for (const auto& [name, value] : order.Headers) request_.SetHeader(name, value);
    if (has_time_limit) request_.SetTimeout(WebUtils::WEB_REQUEST_TIMEOUT);
  }

  Operation Send() override { return request_.Send(); }
  std::string GetError() const override {
    const bool is_deliverable =
        type_ == WebAssetType::StandaloneText || type_ == WebAssetType::StandaloneBinary;
    // A body can be delivered as text or as bytes. For other types even a request that worked
    // becomes an error here, so `Run` treats it as failed.
    if (!request_.GetError().empty() || is_deliverable) return request_.GetError();
    return Format("Extraction error, response code = {0}", request_.GetStatusCode());
  }
  bool IsLost() const override { return request_.IsLost(); }
  bool HasResponse() const override { return request_.GetStatusCode() != 0; }
  WebAsset TakeAsset() override {
    if (type_ == WebAssetType::StandaloneText) return std::string(request_.GetText());
    return request_.TakeBytes();
  }

 private:
  WebAssetType type_;
  WebRequest request_;
};

class BundleAttempt final : public FetchManager::Attempt {
 public:
  explicit BundleAttempt(const FetchOrder& order) : request_(order.Url, order.Version, order.Crc) {
    for (const auto& [name, value] : order.Headers) request_.SetHeader(name, value);
  }

  void SetCacheOnly(bool has_low_priority) {
    request_.SetCacheOnly();
    if (has_low_priority) request_.SetLowPriority();
  }

  Operation Send() override { return request_.Send(); }
  std::string GetError() const override { return request_.GetError(); }
  bool IsLost() const override { return request_.IsLost(); }
  bool HasResponse() const override { return request_.GetStatusCode() != 0; }
  WebAsset TakeAsset() override {
    // An empty `WebAsset`, instead of one that holds a null bundle, lets `Run` notice the failure
    // by its index.
    const Ref<Bundle> bundle = request_.OpenBundle();
    return bundle ? WebAsset(bundle) : WebAsset();
  }

 private:
  BundleRequest request_;
};

}  // namespace

// Holds back a bundle while the caching manager requests the same URL, query included, so the two
// don't load it at once.
bool AssetFetchManager::MustWait(const FetchOrder& order) const {
  return order.Type == WebAssetType::Bundle && caching_manager_ &&
         caching_manager_->IsFetching(order.Url);
}

std::unique_ptr<FetchManager::Attempt> AssetFetchManager::CreateAttempt(
    const FetchOrder& order) const {
  if (order.Type == WebAssetType::Bundle) return std::make_unique<BundleAttempt>(order);
  return std::make_unique<BodyAttempt>(order, has_time_limit_);
}

// A text that isn't empty makes `Run` report it to `OnFetch` without an attempt.
std::string WWWCachingManager::FindFault(const FetchOrder& order) const {
  if (order.Type != WebAssetType::Bundle) return "Invalid asset type";
  return order.Version == 0 ? "Version number must be provided" : "";
}

std::unique_ptr<FetchManager::Attempt> WWWCachingManager::CreateAttempt(
    const FetchOrder& order) const {
  auto attempt = std::make_unique<BundleAttempt>(order);
  attempt->SetCacheOnly(has_low_priority_);
  return attempt;
}

}  // namespace Pellix
