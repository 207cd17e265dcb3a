#include "analytics/marketing/marketing_analytics_manager.h"

#include <gtest/gtest.h>

#include "testing/test_application.h"

namespace Vantor {
namespace {

TEST(MarketingAnalytics, KeepsToTheLimitsOfTheService) {
  const TestApplication application;
  MarketingAnalyticsManager analytics;
  std::vector<std::string> sent;
  size_t fields = 0;
  analytics.GetSDK().Output = [&](std::string_view kind, std::string_view name,
                                  AnalyticsSdk::Fields payload) {
    if (kind == "event") sent.emplace_back(name);
    fields = payload.size();
  };
  analytics.LogCustomEvent("too early", {});
  analytics.InitWithAnalyticsKeySecretAndUserId(7, "key", "p1");
  analytics.LogCustomEvent("MarketingAnalytics.mine", {});
  EXPECT_TRUE(sent.empty());

  for (int i = 0; i < 1001; i++) analytics.LogCustomEvent(std::to_string(i), {});
  EXPECT_EQ(sent.size(), 1000U);
  AnalyticsPayload large;
  for (int i = 0; i < 600; i++) large.Add(std::to_string(i), i);
  analytics.LogCustomEvent("5", large);
  EXPECT_EQ(sent.back(), "5");
  EXPECT_EQ(fields, 500U);
}

TEST(AnalyticsPayload, IsFlatAndKeepsTheFirstValueOfAName) {
  const AnalyticsPayload inner = {{"c", "x"}, {"e", true}};
  AnalyticsPayload payload = {{"a", 1}};
  payload.Add("b", inner).Add("a", 0.5F).AddIfAny("empty", "");
  EXPECT_EQ(payload.GetFields(),
            (AnalyticsPayload::Fields{{"a", "1"}, {"b|c", "x"}, {"b|e", "True"}}));
}

}  // namespace
}  // namespace Vantor
