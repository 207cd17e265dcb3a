/*
 * Turns each record into the name and the payload of its event. Required fields go into the
 * payload's constructor, optional ones follow through `AddIf` and `AddIfAny`, and `Custom` comes
 * last, because `AddNew` and `Replace` compare it with the fields that are there by then. A clash
 * therefore depends on what is really sent: a custom "level" is accepted in an `ActionAnalytics`
 * whose `Level` is -1, but throws if it is 0.
 */
#include "analytics/marketing/analytics_records.h"

#include "platform/text/text.h"

namespace Vantor {

std::string ActionAnalytics::GetMarketingAnalyticsEvent() const {
  return SubEvent.empty() ? "action" : "action." + SubEvent;
}

AnalyticsPayload ActionAnalytics::Serialize() const {
  return AnalyticsPayload({{"tier1", Tier1}})
      .AddIf(Level >= 0, "level", Level)
      .AddIfAny("tier2", Tier2)
      .AddIfAny("tier3", Tier3)
      .AddIfAny("tier4", Tier4)
      .AddIfAny("context", Context)
      .AddIfAny("message", Message)
      .AddNew(Custom);
}

AnalyticsPayload AdActionAnalytics::Serialize() const {
  return AnalyticsPayload({{"creative", Creative}, {"placement", Placement}, {"type", Type}})
      .AddIfAny("referralstore_version", ReferralStoreVersion)
      .AddNew(Custom);
}

AnalyticsPayload CurrencyGivenAnalytics::Serialize() const {
  return AnalyticsPayload({{"given_currency", GivenCurrency}, {"given_amount", GivenAmount}})
      .AddIf(Level >= 0, "level", Level)
      .AddIfAny("context", Context)
      .AddIfAny("type", Type)
      .AddIfAny("subtype", Subtype)
      .AddIfAny("subtype2", Subtype2)
      .AddNew(Custom);
}

std::string FunnelStepsAnalytics::GetMarketingAnalyticsEvent() const {
  // The zero makes steps 0 to 99 of one type sort as text in their order: 3 becomes "03", 12 stays
  // "12". The payload's "step_number" has no such zero.
  return Format("funnel.{0}.{1}{2}.{3}", Type, StepNumber <= 9 ? "0" : "", StepNumber, StepName);
}

AnalyticsPayload FunnelStepsAnalytics::Serialize() const {
  return AnalyticsPayload({{"type", Type}, {"step_number", StepNumber}, {"step_name", StepName}})
      .AddIfAny("message", Message)
      .AddNew(Custom);
}

AnalyticsPayload ErrorAnalytics::Serialize() const {
  // A custom "reason" overwrites the text of `Reason` but stays the first field, since `Replace`
  // keeps positions.
  return AnalyticsPayload({{"reason", Reason}})
      .AddIfAny("type", Type)
      .AddIfAny("context", Context)
      .Replace(Custom);
}

AnalyticsPayload NavigationActionAnalytics::Serialize() const {
  return AnalyticsPayload({{"button_pressed", ButtonPressed}})
      .AddIfAny("from_location", FromLocation)
      .AddIfAny("to_location", ToLocation)
      .AddIfAny("module", Module)
      .AddIf(Order >= 0, "order", Order)
      .Replace(Custom);
}

AnalyticsPayload TimingAnalytics::Serialize() const {
  // Unlike `Level` and `Order` in other records, 0 is no valid step here and is left out.
  return AnalyticsPayload({{"elapsed_time", ElapsedTime}, {"context", Context}})
      .AddIf(StepNumber > 0, "step_number", StepNumber)
      .AddIfAny("step_name", StepName)
      .Replace(Custom);
}

AnalyticsPayload RewardedVideoAnalytics::Serialize() const {
  // The enumerator's name is the text sent, in lower case: `OFFER_ACCEPTED` becomes
  // "offer_accepted". Renaming an enumerator changes the data.
  return {{"placement", Placement},
          {"type", Text::ToLower(EnumTable<RewardedVideoType>::GetName(Type))}};
}

AnalyticsPayload TestImpressionAnalytics::Serialize() const {
  // A bool would be written as "True", so the flag is turned into a number first.
  return {{"test_name", TestName}, {"shard_number", ShardNumber}, {"applied", IsApplied ? 1 : 0}};
}

AnalyticsPayload UserInfoAnalytics::Serialize() const {
  return {{"user_id", UserId}, {"user_id_domain", EnumTable<UserDomain>::GetName(UserIdDomain)}};
}

AnalyticsPayload GameTimingAnalytics::Serialize() const {
  return AnalyticsPayload({{"elapsed_time", ElapsedTime}}).AddIfAny("result", Result);
}

}  // namespace Vantor
