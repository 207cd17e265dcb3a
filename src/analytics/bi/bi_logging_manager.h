#pragma once

#include <deque>
#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "analytics/marketing/marketing_analytics_manager.h"
#include "core/host/timers.h"
#include "game/event_observers.h"

namespace Vantor {

/// Converts the game's own events into events of marketing analytics, and some of them also into
/// lines of the log. No other code needs to call it.
class BILoggingManager {
 public:
  /// The player must be logged in, and the content loaded.
  BILoggingManager();
  BILoggingManager(const BILoggingManager&) = delete;
  BILoggingManager& operator=(const BILoggingManager&) = delete;

  void LogCustomEvent(std::string_view name, const AnalyticsPayload& payload,
                      bool replicate_to_splunk = true);
  /// Observed events that have not occurred yet with the payload that their handler needs.
  const std::set<EventId>& GetUnreportedEvents() const { return unreported_; }

 private:
  void ConfigureSdk();
  void UpdatePlayerInfo() const;
  void UpdateCharacterInfo() const;

  /// `handler` has the same parameters as callbacks of `EventObservers`.
  void Observe(EventId id, auto handler) { AddObserver(id, std::function(std::move(handler))); }
  template <class... Payload>
  void AddObserver(EventId id, std::function<void(Payload...)> handler) {
    unreported_.insert(id);
    events_.OnClient(id, [this, id, handler = std::move(handler)](Payload... payload) {
      unreported_.erase(id);
      handler(payload...);
    });
  }

  // Screens and settings; in bi_navigation_events.cpp.
  void ObserveNavigation();
  void ObserveSettings();
  void ObserveCharacterScreens();
  void ObserveShop();

  // The player's actions and the game's performance; in bi_action_events.cpp.
  void ObserveActions();
  void ObserveBattles();
  void OnApplicationLoaded(float seconds);
  void LogNotification(std::string_view message, std::string_view placement, std::string_view type);
  void EnableRemoteNotifsIfFueDone(std::string_view reason);
  void OnPoorConnection(std::string_view color, std::string_view threshold, Object* ping);
  /// Returns whole seconds; none, with a warning, for more than an hour.
  static std::optional<int32_t> CheckElapsedTime(float seconds, std::string_view what);

  MarketingAnalyticsManager analytics_;
  std::set<EventId> unreported_;
  bool has_warned_of_connection_ = false;
  std::deque<TrueTimer> after_tutorials_;  // One for each completed tutorial.
  EventObservers events_;
};

}  // namespace Vantor
