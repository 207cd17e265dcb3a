#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

#include "analytics/marketing/analytics_payload.h"
#include "platform/device/analytics_sdk.h"

namespace Vantor {

/// Sends events to marketing analytics. Drops whatever exceeds the limits of that service.
class MarketingAnalyticsManager {
 public:
  static constexpr size_t MARKETINGANALYTICS_MAX_PAYLOAD = 500;
  static constexpr size_t MARKETINGANALYTICS_MAX_EVENT_NAMES = 1000;

  static constexpr const char* MARKETINGANALYTICS_MANAGER_LIBVERSION = "1.1.8";
  static std::string GetLibVersion() {
    return Format("MarketingAnalyticsManager: {0}, MarketingAnalytics SDK: {1}",
                  MARKETINGANALYTICS_MANAGER_LIBVERSION, AnalyticsSdk::VERSION);
  }

  /// Also sends information about the device. An empty `user_id` is left out.
  void InitWithAnalyticsKeySecretAndUserId(int32_t app_id, std::string_view api_key,
                                           std::string_view user_id);
  /// Does nothing before the initialisation, if `name` begins with "marketinganalytics.", or if it
  /// is a new one beyond `MARKETINGANALYTICS_MAX_EVENT_NAMES`.
  void LogCustomEvent(std::string_view name, const AnalyticsPayload& payload);
  /// Sends `value` as the only field, which is named like the event.
  void LogAction(std::string_view name, const FormatArgument& value) {
    LogCustomEvent(name, {{name, value}});
  }
  /// `record`: a struct from `analytics_records.h`.
  void LogAnalyticsAction(const auto& record) {
    LogCustomEvent(record.GetMarketingAnalyticsEvent(), record.Serialize());
  }
  /// For a player who gets his id after the initialisation.
  void RegisterPlayer(std::string_view player_id) { sdk_.Config.UserId = player_id; }
  void UpdateUser(const AnalyticsPayload& properties) const {
    sdk_.UpdateUser(properties.GetFields());
  }

  // For the game's own currencies, not for real money.
  void LogMarketingAnalyticsPurchase(std::string_view item, int32_t cost, std::string_view currency,
                                     int32_t quantity = 1) const {
    sdk_.LogPurchase(item, currency, cost, quantity);
  }
  void LogMarketingAnalyticsCurrencyGiven(std::string_view currency, double amount) const {
    sdk_.LogCurrencyGiven(currency, amount);
  }

  AnalyticsSdk& GetSDK() { return sdk_; }

  /// Added to the player's properties by the initialisation.
  AnalyticsPayload CustomUserData;

 private:
  AnalyticsSdk sdk_;
  std::set<std::string, std::less<>> events_sent_;
};

}  // namespace Vantor
