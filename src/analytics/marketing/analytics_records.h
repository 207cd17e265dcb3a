#pragma once

#include <cstdint>
#include <string>

#include "analytics/marketing/analytics_payload.h"
#include "core/vantor.h"
#include "platform/text/enum_table.h"

namespace Vantor {

// Standard events of marketing analytics, which `MarketingAnalyticsManager::LogAnalyticsAction`
// sends. Fields that are empty or below 0 are left out unless their comment says otherwise.

// In the first four events, `Custom` must not repeat the name of a field that is sent: `Serialize`
// would throw an `ArgumentException`.

struct ActionAnalytics {
  std::string Tier1 = {};  // Always sent.
  std::string SubEvent = {};
  int32_t Level = -1;
  std::string Tier2 = {};
  std::string Tier3 = {};
  std::string Tier4 = {};
  std::string Context = {};
  std::string Message = {};
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const;
  AnalyticsPayload Serialize() const;
};

struct AdActionAnalytics {
  std::string Creative = {};  // Always sent, as are `Placement` and `Type`.
  std::string Placement = {};
  std::string Type = {};
  std::string ReferralStoreVersion = {};
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const { return "ad_action"; }
  AnalyticsPayload Serialize() const;
};

struct CurrencyGivenAnalytics {
  std::string GivenCurrency = {};  // Always sent, as is `GivenAmount`.
  float GivenAmount = 0;
  int32_t Level = -1;
  std::string Context = {};
  std::string Type = {};
  std::string Subtype = {};
  std::string Subtype2 = {};
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const { return "currency_given_custom"; }
  AnalyticsPayload Serialize() const;
};

struct FunnelStepsAnalytics {
  std::string Type = {};  // Always sent, as are `StepNumber` and `StepName`.
  int32_t StepNumber = 0;
  std::string StepName = {};
  std::string Message = {};
  AnalyticsPayload Custom = {};

  /// Such as "funnel.ftue.03.intro".
  std::string GetMarketingAnalyticsEvent() const;
  AnalyticsPayload Serialize() const;
};

// In the next three events, `Custom` may replace other fields.

struct ErrorAnalytics {
  std::string Reason = {};  // Always sent.
  std::string Type = {};
  std::string Context = {};
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const { return "error"; }
  AnalyticsPayload Serialize() const;
};

struct NavigationActionAnalytics {
  std::string ButtonPressed = {};  // Always sent.
  std::string FromLocation = {};
  std::string ToLocation = {};
  std::string Module = {};
  int32_t Order = -1;
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const { return "navigation_action"; }
  AnalyticsPayload Serialize() const;
};

struct TimingAnalytics {
  int32_t ElapsedTime = 0;  // Always sent, as is `Context`.
  std::string Context = {};
  int32_t StepNumber = -1;  // Left out if it is below 1.
  std::string StepName = {};
  AnalyticsPayload Custom = {};

  std::string GetMarketingAnalyticsEvent() const { return "timing"; }
  AnalyticsPayload Serialize() const;
};

// Fields of the following events are always sent unless their comment says otherwise.

PELLIX_ENUM(RewardedVideoType, NONE, QUALIFIED_USER, TRIGGER_ACHIEVED, OFFER_EXTENDED,
            OFFER_ACCEPTED, REWARD_RECEIVED);

struct RewardedVideoAnalytics {
  RewardedVideoType Type = RewardedVideoType::NONE;
  std::string Placement = {};

  std::string GetMarketingAnalyticsEvent() const { return "ad_action.rewarded_video"; }
  AnalyticsPayload Serialize() const;
};

struct TestImpressionAnalytics {
  std::string TestName = {};
  int32_t ShardNumber = 0;
  bool IsApplied = false;

  std::string GetMarketingAnalyticsEvent() const { return "test_impression"; }
  AnalyticsPayload Serialize() const;
};

/// Where a user's id comes from.
PELLIX_ENUM(UserDomain, fb, gc, gp, guid, up);

struct UserInfoAnalytics {
  std::string UserId = {};
  UserDomain UserIdDomain = UserDomain::guid;

  std::string GetMarketingAnalyticsEvent() const { return "user_info"; }
  AnalyticsPayload Serialize() const;
};

/// `Location` is part of the event's name, and starts with "FTUE." for a new player's first steps.
struct GameTimingAnalytics {
  std::string Location = {};
  float ElapsedTime = 0;
  std::string Result = {};  // Left out if it is empty.

  std::string GetMarketingAnalyticsEvent() const { return "timing_action." + Location; }
  AnalyticsPayload Serialize() const;
};

}  // namespace Vantor
