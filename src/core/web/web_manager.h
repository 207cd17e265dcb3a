#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "platform/bytes.h"
#include "platform/enum_table.h"
#include "platform/routine.h"
#include "platform/web_request.h"

namespace Pellix {

inline namespace Platform {
class Behaviour;
}

PELLIX_ENUM(WebAssetType, Unknown, Bundle, BundledObject, BundledText, BundledBinary,
            StandaloneText, StandaloneBinary);
PELLIX_ENUM(WebAssetLocation, Unknown, WebServer, StreamingAssets);

/// What a fetch delivers: nothing, the body as text or the body as bytes.
using WebAsset = std::variant<std::monostate, std::string, Bytes>;

/// `error` is empty on success.
using OnFetchDelegate = std::function<void(WebAsset asset, const std::string& error)>;
using OnFetchRequestedDelegate =
    std::function<void(WebAssetLocation location, const std::string& url, int version)>;

struct FetchOrder {
  std::string Url;
  WebAssetType Type = WebAssetType::StandaloneBinary;
  WebAssetLocation Location = WebAssetLocation::WebServer;
  int Version = 0;
  /// Posted as a form unless it is empty.
  WebRequest::Fields Form = {};
  WebRequest::Fields Headers = {};
  OnFetchDelegate OnFetch;
};

/// Fetches on behalf of the game: it limits connections and time, tries again, and then calls back
/// once.
class IWebManager {
 public:
  virtual ~IWebManager() = default;

  /// The fetch is a routine: stop it, or keep it as an `OwnedRoutine`, and nothing calls back.
  virtual RoutineHandle Fetch(FetchOrder order) = 0;
  /// Whether a request for exactly this address is under way.
  virtual bool IsFetching(const std::string& url) const = 0;
  virtual int GetActiveRequestsCount() const = 0;
  /// Ends all fetches, the waiting ones too, without calling back.
  virtual void CancelAll() = 0;
};

struct WebUtils {
  static constexpr int DEFAULT_MAX_RETRIES = 2;
  /// Seconds before the first retry; each further one waits so much longer.
  static constexpr float RETRY_FALLOFF_TIME = 0.5F;
  static constexpr int MAX_CONNECTIONS = 20;
  static constexpr float WEB_REQUEST_TIMEOUT = 60;

  /// For logs: what follows the "?" may hold an access token.
  static std::string WithoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }
};

/// Fetches by one road. The two roads of `WebManager` differ in the names that their messages bear
/// and in whether they limit the time.
class FetchManager final : public IWebManager {
 public:
  /// Routines run on `host`, which must outlive this object.
  FetchManager(Behaviour* host, std::string name, bool has_time_limit)
      : host_(host), name_(std::move(name)), has_time_limit_(has_time_limit) {}
  FetchManager(const FetchManager&) = delete;
  FetchManager& operator=(const FetchManager&) = delete;
  ~FetchManager() override { CancelAll(); }

  RoutineHandle Fetch(FetchOrder order) override;
  bool IsFetching(const std::string& url) const override;
  int GetActiveRequestsCount() const override { return static_cast<int>(active_urls_.size()); }
  void CancelAll() override;

 private:
  class ActiveRequest;

  Routine Run(FetchOrder order);
  WebRequest CreateRequest(const FetchOrder& order) const;
  static WebAsset TakeAsset(const FetchOrder& order, WebRequest& request);

  Behaviour* host_;
  std::string name_;
  bool has_time_limit_;
  std::vector<RoutineHandle> fetches_;
  std::vector<std::string> active_urls_;
};

/// The program's web manager: local assets take one road, everything else the other.
class WebManager final : public IWebManager {
 public:
  explicit WebManager(Behaviour* host);

  /// Called before every fetch that sends neither a form nor headers.
  void SetOnFetchRequested(OnFetchRequestedDelegate hook) { on_fetch_requested_ = std::move(hook); }

  RoutineHandle Fetch(FetchOrder order) override;
  bool IsFetching(const std::string& url) const override;
  int GetActiveRequestsCount() const override;
  void CancelAll() override;

 private:
  FetchManager streaming_assets_;
  FetchManager web_server_;
  OnFetchRequestedDelegate on_fetch_requested_;
};

}  // namespace Pellix
