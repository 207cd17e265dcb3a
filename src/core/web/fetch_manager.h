#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/web/iweb_manager.h"

namespace Pellix {

inline namespace Platform {
class Behaviour;
}

struct WebUtils {
  static constexpr int DEFAULT_MAX_RETRIES = 2;
  /// Seconds before the first retry; each further one waits so much longer, up to `LONGEST_PAUSE`.
  static constexpr float RETRY_FALLOFF_TIME = 0.5F;
  static constexpr float LONGEST_PAUSE = 2;
  /// Until nobody has answered for so many seconds, a lost request doesn't count as a failure.
  static constexpr float LONGEST_SILENCE = 20;
  static constexpr int MAX_CONNECTIONS = 20;
  static constexpr float WEB_REQUEST_TIMEOUT = 60;

  /// For logs, since the query may hold an access token.
  static std::string WithoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }
};

/// Fetches by one road: the limits, the retries and the book-keeping that all roads share. A
/// refusal is soon final, but a network that is away for some seconds costs no fetch more than
/// these.
class FetchManager : public IWebManager {
 public:
  FetchManager(const FetchManager&) = delete;
  FetchManager& operator=(const FetchManager&) = delete;

  RoutineHandle Fetch(FetchOrder order) final;
  bool IsFetching(const std::string& url) const final;
  int GetActiveRequestsCount() const final { return static_cast<int>(active_urls_.size()); }
  void CancelAll() final;

  /// One try.
  class Attempt {
   public:
    virtual ~Attempt() = default;
    virtual Operation Send() = 0;
    /// Empty on success.
    virtual std::string GetError() const = 0;
    /// Whether it has failed because no server has answered, or not to the end.
    virtual bool IsLost() const = 0;
    virtual WebAsset TakeAsset() = 0;
  };

 protected:
  /// Messages bear `name`. Routines run on `host`, which must outlive this object.
  FetchManager(Behaviour* host, std::string name) : host_(host), name_(std::move(name)) {}
  ~FetchManager() override { CancelAll(); }

  /// Why an order with an address cannot be carried out, or nothing.
  virtual std::string FindFault(const FetchOrder&) const { return ""; }
  /// Whether something besides the number of connections holds the order up.
  virtual bool MustWait(const FetchOrder& order) const = 0;
  virtual std::unique_ptr<Attempt> CreateAttempt(const FetchOrder& order) const = 0;
  /// Whether a fetch has failed when it ends without an asset.
  virtual bool ExpectsAsset() const = 0;

 private:
  class ActiveRequest;

  Routine Run(FetchOrder order);

  Behaviour* host_;
  std::string name_;
  std::vector<RoutineHandle> fetches_;
  std::vector<std::string> active_urls_;
  /// When the first request was lost after the last answer. One long silence isn't waited for again
  /// by each fetch.
  std::optional<float> silent_since_;
};

/// Delivers texts, bytes and bundles.
class AssetFetchManager final : public FetchManager {
 public:
  AssetFetchManager(Behaviour* host, std::string name, bool has_time_limit)
      : FetchManager(host, std::move(name)), has_time_limit_(has_time_limit) {}

  /// Bundles wait while this manager is fetching them too; null for none.
  void SetWebCachingManager(const IWebManager* manager) { caching_manager_ = manager; }

 private:
  bool MustWait(const FetchOrder& order) const override;
  std::unique_ptr<Attempt> CreateAttempt(const FetchOrder& order) const override;
  bool ExpectsAsset() const override { return true; }

  bool has_time_limit_;
  const IWebManager* caching_manager_ = nullptr;
};

/// Downloads bundles into the cache and delivers nothing, without haste. For what will be needed
/// later.
class WWWCachingManager : public FetchManager {
 public:
  explicit WWWCachingManager(Behaviour* host) : WWWCachingManager(host, "WWW", true) {}

 protected:
  WWWCachingManager(Behaviour* host, std::string name, bool has_low_priority)
      : FetchManager(host, std::move(name)), has_low_priority_(has_low_priority) {}

 private:
  std::string FindFault(const FetchOrder& order) const override;
  bool MustWait(const FetchOrder& order) const override { return IsFetching(order.Url); }
  std::unique_ptr<Attempt> CreateAttempt(const FetchOrder& order) const override;
  bool ExpectsAsset() const override { return false; }

  bool has_low_priority_;
};

/// The same with haste. For what the player is waiting for.
class EngineWebRequestCachingManager final : public WWWCachingManager {
 public:
  explicit EngineWebRequestCachingManager(Behaviour* host)
      : WWWCachingManager(host, "EngineWebRequest", false) {}
};

}  // namespace Pellix
