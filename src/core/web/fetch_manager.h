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
  /// Seconds before the first retry. Each further pause is longer by the same time, up to
  /// `LONGEST_PAUSE`.
  static constexpr float RETRY_FALLOFF_TIME = 0.5F;
  static constexpr float LONGEST_PAUSE = 2;
  /// For this many seconds of an outage, lost requests are repeated without counting as failures.
  static constexpr float LONGEST_SILENCE = 20;
  static constexpr int MAX_CONNECTIONS = 20;
  static constexpr float WEB_REQUEST_TIMEOUT = 60;

  /// For logs, since the query may hold an access token.
  static std::string WithoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }
};

/// The limits, retries and book-keeping that all kinds of fetches share. An error response soon
/// becomes final, but a network failure of some seconds only delays the fetches.
class FetchManager : public IWebManager {
 public:
  FetchManager(const FetchManager&) = delete;
  FetchManager& operator=(const FetchManager&) = delete;

  RoutineHandle Fetch(FetchOrder order) final;
  bool IsFetching(const std::string& url) const final;
  int GetActiveRequestsCount() const final { return static_cast<int>(active_.size()); }
  void SetPlayerWaiting(bool is_waiting) final { is_player_waiting_ = is_waiting; }
  bool IsPlayerWaitingInVain() const final;
  void CancelAll() final;

  /// A single request for a `FetchOrder`; each retry creates a new one.
  class Attempt {
   public:
    virtual ~Attempt() = default;
    virtual Operation Send() = 0;
    /// Empty on success.
    virtual std::string GetError() const = 0;
    /// Whether the attempt has failed because no complete response arrived.
    virtual bool IsLost() const = 0;
    /// Whether a server has responded, even if the response is incomplete.
    virtual bool HasResponse() const = 0;
    virtual WebAsset TakeAsset() = 0;
  };

 protected:
  /// `name` begins all log messages. Routines run on `host`, which must outlive this object.
  FetchManager(Behaviour* host, std::string name) : host_(host), name_(std::move(name)) {}
  ~FetchManager() override { CancelAll(); }

  /// Why the order is invalid; empty if it is valid. Its `Url` is never empty.
  virtual std::string FindFault(const FetchOrder&) const { return ""; }
  /// Whether the order must wait for a reason other than the number of connections.
  virtual bool MustWait(const FetchOrder& order) const = 0;
  virtual std::unique_ptr<Attempt> CreateAttempt(const FetchOrder& order) const = 0;
  /// Whether to log an error if a fetch ends without an asset.
  virtual bool ExpectsAsset() const = 0;

 private:
  class ActiveRequest;

  Routine Run(FetchOrder order);

  Behaviour* host_;
  std::string name_;
  std::vector<RoutineHandle> fetches_;
  std::vector<const ActiveRequest*> active_;
  bool is_player_waiting_ = false;
  /// When the first request was lost after the last complete response. All fetches use it, so that
  /// later ones don't wait for the same outage again.
  std::optional<float> silent_since_;
  /// Includes responses that broke off.
  int response_count_ = 0;
};

/// Delivers texts, bytes and bundles.
class AssetFetchManager final : public FetchManager {
 public:
  AssetFetchManager(Behaviour* host, std::string name, bool has_time_limit)
      : FetchManager(host, std::move(name)), has_time_limit_(has_time_limit) {}

  /// Bundles that `manager` is fetching are fetched here only afterwards. May be null.
  void SetWebCachingManager(const IWebManager* manager) { caching_manager_ = manager; }

 private:
  bool MustWait(const FetchOrder& order) const override;
  std::unique_ptr<Attempt> CreateAttempt(const FetchOrder& order) const override;
  bool ExpectsAsset() const override { return true; }

  bool has_time_limit_;
  const IWebManager* caching_manager_ = nullptr;
};

/// Downloads bundles into the cache at low priority, without delivering them. For bundles that will
/// be needed later.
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

/// Downloads bundles into the cache at normal priority, without delivering them.
class EngineWebRequestCachingManager final : public WWWCachingManager {
 public:
  explicit EngineWebRequestCachingManager(Behaviour* host)
      : WWWCachingManager(host, "EngineWebRequest", false) {}
};

}  // namespace Pellix
