/*
 * Tests the limits of the manager, the payload's rules for names, the standard records and the
 * service locator for plug-ins. The manager's test reads what would be sent through the SDK's
 * `Output` callback; the records are compared as text.
 */
#include "analytics/marketing/marketing_analytics_manager.h"

#include <gtest/gtest.h>

#include "analytics/marketing/analytics_records.h"
#include "analytics/marketing/platform_service.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

TEST(MarketingAnalytics, LimitsTheNumberOfEventNamesAndOfFieldsPerEvent) {
  const TestApplication application;
  MarketingAnalyticsManager analytics;
  std::vector<std::string> sent;
  size_t fields = 0;
  // Only outputs of the kind "event" add a name, but each output sets `fields`, so it has to be
  // read right after the event in question.
  analytics.GetSDK().Output = [&](std::string_view kind, std::string_view name,
                                  AnalyticsSdk::Fields payload) {
    if (kind == "event") sent.emplace_back(name);
    fields = payload.size();
  };
  analytics.LogCustomEvent("too early", {});
  analytics.InitWithAnalyticsKeySecretAndUserId(7, "key", "p1");
  // Dropped for its prefix, whatever its case; the event before it was dropped because the SDK was
  // not initialised yet.
  analytics.LogCustomEvent("MarketingAnalytics.mine", {});
  EXPECT_TRUE(sent.empty());

  // The names "0" to "999" fill the limit and "1000" is dropped. Exactly 1000 events also show
  // that the two dropped earlier took up no place.
  for (int i = 0; i < 1001; i++) analytics.LogCustomEvent(std::to_string(i), {});
  EXPECT_EQ(sent.size(), 1000U);
  AnalyticsPayload large;
  for (int i = 0; i < 600; i++) large.Add(std::to_string(i), i);
  // "5" is a known name, so it passes although the limit is reached; only its fields are cut.
  analytics.LogCustomEvent("5", large);
  EXPECT_EQ(sent.back(), "5");
  EXPECT_EQ(fields, 500U);
}

TEST(AnalyticsPayload, FlattensNestedPayloadsAndKeepsTheFirstValueOfAName) {
  const AnalyticsPayload inner = {{"c", "x"}, {"e", true}};
  AnalyticsPayload payload = {{"a", 1}};
  // The second "a" is ignored, so 0.5 doesn't replace 1, and the empty text adds no field.
  payload.Add("b", inner).Add("a", 0.5F).AddIfAny("empty", "");
  EXPECT_EQ(payload.GetFields(),
            (AnalyticsPayload::Fields{{"a", "1"}, {"b|c", "x"}, {"b|e", "True"}}));
}

TEST(AnalyticsRecords, HaveTheStandardNamesAndFields) {
  // Joins the event's name and its fields in their order, so that one comparison also checks the
  // order and finds surplus fields.
  const auto describe = [](const auto& record) {
    std::string text = record.GetMarketingAnalyticsEvent();
    const AnalyticsPayload payload = record.Serialize();
    for (const auto& [name, value] : payload.GetFields()) {
      text += " " + name + "=" + value;
    }
    return text;
  };
  // `Tier1` is sent even if it is empty, while the default `Level` of -1 is not. The next check
  // shows that level 0 is sent.
  EXPECT_EQ(describe(ActionAnalytics{}), "action tier1=");
  EXPECT_EQ(describe(ActionAnalytics{.Tier1 = "a", .SubEvent = "battle", .Level = 0}),
            "action.battle tier1=a level=0");
  EXPECT_EQ(describe(FunnelStepsAnalytics{.Type = "ftue", .StepNumber = 3, .StepName = "intro"}),
            "funnel.ftue.03.intro type=ftue step_number=3 step_name=intro");
  EXPECT_EQ(describe(TimingAnalytics{.ElapsedTime = 5, .Context = "c", .StepNumber = 0}),
            "timing elapsed_time=5 context=c");
  EXPECT_EQ(describe(ErrorAnalytics{.Reason = "old", .Custom = {{"reason", "new"}}}),
            "error reason=new");
  // "tier1" is always in the payload, so a custom field of that name must clash.
  const ActionAnalytics taken = {.Custom = {{"tier1", "x"}}};
  EXPECT_THROW(taken.Serialize(), ArgumentException);
  EXPECT_EQ(describe(RewardedVideoAnalytics{.Type = RewardedVideoType::OFFER_ACCEPTED}),
            "ad_action.rewarded_video placement= type=offer_accepted");
  EXPECT_EQ(describe(UserInfoAnalytics{.UserId = "7", .UserIdDomain = UserDomain::gp}),
            "user_info user_id=7 user_id_domain=gp");
}

TEST(PlatformService, KeepsOneObjectOfEachClassUntilAllAreReset) {
  using Quendry::Platform::Service;
  int first = 1;
  int second = 2;
  EXPECT_EQ(Service::Get<int>(), nullptr);
  Service::Set(&first);
  // The failed call leaves the first object in place, as the next check shows.
  EXPECT_THROW(Service::Set(&second), InvalidOperationException);
  EXPECT_EQ(Service::Get<int>(), &first);
  Service::ResetAll();
  Service::Set(&second);
  EXPECT_EQ(Service::Get<int>(), &second);
  // The service keeps pointers in static variables. Without this reset they would still point to
  // this test's local variables after its end.
  Service::ResetAll();
}

}  // namespace
}  // namespace Vantor
