/*
 * Sets up the analytics SDK, describes the user to it and passes events on within the limits of
 * the service. The initialisation has to come first, because `LogCustomEvent` drops events until
 * the SDK is initialised. `events_sent_` remembers the names let through, so that known names
 * still pass once the limit is reached.
 */
#include "analytics/marketing/marketing_analytics_manager.h"

#include <algorithm>

#include "analytics/marketing/marketing_analytics_utils.h"
#include "content/configs/revision_info.h"
#include "platform/scenes/resources.h"
#include "platform/text/text.h"

namespace Vantor {

using Utils = MarketingAnalyticsManagerUtils;

void MarketingAnalyticsManager::InitWithAnalyticsKeySecretAndUserId(int32_t app_id,
                                                                    std::string_view api_key,
                                                                    std::string_view user_id) {
  AnalyticsConfig& config = sdk_.Config;
  config.UserId = user_id;
  config.SendsEventsOverHttps = config.LoadsContentOverHttps = true;
  config.SendsWhenBufferIsTooLarge = config.ManagesSessions = true;
  if (config.AppVersion.empty()) config.AppVersion = RevisionInfo::APP_VERSION;
  sdk_.Init(app_id, api_key);

  // `Add` keeps the first value of a name, so the order matters: `CustomUserData`, which comes
  // last, can add properties but not change those set here.
  AnalyticsPayload user;
  for (const auto& [name, text] : AnalyticsSdk::GetDeviceInfo()) user.Add(name, text);
  user.AddIfAny("marketinganalytics_user_id", config.UserId);
  // Only phones have values for these fields.
  user.Add("jailbroken.is_jailbroken", "").Add("lat.is_lat", "");
  if (const auto public_key = Resources::LoadText(Utils::PUBLIC_KEY_RESOURCE)) {
    // One object has to serve both fields: each has its own random key, and "esk" must carry the
    // key with which "gida" was encrypted.
    const Utils secrets;
    user.Add("gida", secrets.AESEncrypt(AnalyticsSdk::GetAdvertiserId()))
        .Add("esk", secrets.GetRSAEncryptedKey(*public_key));
  }
  for (const auto& [name, text] : CustomUserData.GetFields()) user.Add(name, text);
  UpdateUser(user);
}

void MarketingAnalyticsManager::LogCustomEvent(std::string_view name,
                                               const AnalyticsPayload& payload) {
  // Compared in lower case, so "MarketingAnalytics.mine" is dropped too.
  if (Text::ToLower(name).starts_with("marketinganalytics.") || !sdk_.IsInitialized()) return;
  if (!events_sent_.contains(name)) {
    if (events_sent_.size() >= MARKETINGANALYTICS_MAX_EVENT_NAMES) return;
    events_sent_.emplace(name);
  }
  const AnalyticsSdk::Fields fields = payload.GetFields();
  // Of 600 fields the first 500 are sent, in the order in which they were added.
  sdk_.SendEvent(name, fields.first(std::min(fields.size(), MARKETINGANALYTICS_MAX_PAYLOAD)));
}

}  // namespace Vantor
