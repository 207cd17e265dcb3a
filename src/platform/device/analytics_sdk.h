#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Pellix::inline Platform {

/// The analytics service's settings for this game.
struct AnalyticsConfig {
  std::string UserId;
  std::string AppVersion;
  bool SendsEventsOverHttps = false;
  bool LoadsContentOverHttps = false;
  bool SendsWhenBufferIsTooLarge = false;
  bool ManagesSessions = false;

  bool ArePushNotificationsEnabled = false;
  std::string PushSenderId;
  std::string PushTitle;
  std::string PushIconId;
  std::string PushMaterialIconId;
  std::string PushLargeIconId;
  /// After one of these events, the service may send push notifications.
  std::set<std::string> PushActivationEvents;
};

/// Stands in for an analytics service. Nothing leaves the machine: events are dropped, or passed to
/// `Output`.
class AnalyticsSdk {
 public:
  static constexpr const char* VERSION = "4.10.1";

  /// Names and values, in the order in which they were added.
  using Fields = std::span<const std::pair<std::string, std::string>>;

  void Init(int32_t app_id, std::string_view api_key) {
    is_initialized_ = Output && app_id > 0 && !api_key.empty();
  }
  /// Send events only if this is true.
  bool IsInitialized() const { return is_initialized_; }

  void SendEvent(std::string_view name, Fields payload) const { Put("event", name, payload); }
  void UpdateUser(Fields properties) const { Put("user", "", properties); }
  void LogPurchase(std::string_view item, std::string_view currency, int32_t cost,
                   int32_t quantity) const;
  void LogCurrencyGiven(std::string_view currency, double amount) const;
  /// The device's advertising id; a desktop has none.
  static std::string GetAdvertiserId() { return ""; }
  static std::vector<std::pair<std::string, std::string>> GetDeviceInfo();

  AnalyticsConfig Config;
  std::function<void(std::string_view kind, std::string_view name, Fields fields)> Output;

 private:
  void Put(std::string_view kind, std::string_view name, Fields fields) const {
    if (Output) Output(kind, name, fields);
  }

  bool is_initialized_ = false;
};

}  // namespace Pellix::inline Platform
