/*
 * Owns the connection to marketing analytics: it configures the SDK, sends a snapshot of the
 * player's balances and characters, and passes on custom events. The constructor does this in
 * order, with the SDK ready before the first update, and then registers the handlers that live in
 * the two sibling sources. From then on, work starts from observed events, whose handlers call
 * `LogCustomEvent`.
 */
#include "analytics/bi/bi_logging_manager.h"

#include <algorithm>

#include "backend/client/connection/tarvo_client.h"
#include "backend/json/json_writer.h"
#include "content/configs/auth_constants.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/logging/debug.h"
#include "device/platform_controller.h"
#include "device/service_log.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"

namespace Vantor {
namespace {

/// Formats a message to the analytics service as a line of JSON.
std::string ToLine(std::string_view kind, std::string_view name, AnalyticsSdk::Fields fields) {
  // Gives one object for each message, such as
  // `{"kind":"...","name":"action.login","fields":{"level":"5"}}`. Field values are written as
  // text, numbers included.
  Corvane::Tarvo::JsonWriter json;
  json.BeginObject();
  json.WriteKey("kind");
  json.WriteText(kind);
  json.WriteKey("name");
  json.WriteText(name);
  json.WriteKey("fields");
  json.BeginObject();
  for (const auto& [key, text] : fields) {
    json.WriteKey(key);
    json.WriteText(text);
  }
  json.EndObject();
  json.EndObject();
  return json.TakeText();
}

}  // namespace

BILoggingManager::BILoggingManager() {
  ConfigureSdk();
  UpdatePlayerInfo();
  UpdateCharacterInfo();
  ObserveNavigation();
  ObserveSettings();
  ObserveCharacterScreens();
  ObserveShop();
  ObserveActions();
  ObserveBattles();
  // Once a reload starts, events no longer reach the handlers of this object.
  events_.OnClient(EventId::GameReloadStarted, [this] { events_.Clear(); });
}

void BILoggingManager::ConfigureSdk() {
  AnalyticsSdk& sdk = analytics_.GetSDK();
  if (Settings::GetInstance().LogAnalytics) {
    // If the log cannot be opened, `Output` stays as it was and the SDK works without it. The
    // lambda copies `write`, which therefore outlives this block.
    if (const auto write = OpenServiceLog("analytics.log")) {
      sdk.Output = [write](std::string_view kind, std::string_view name,
                           AnalyticsSdk::Fields fields) { write(ToLine(kind, name, fields)); };
    }
  }
  constexpr const char* kIcon = "notif_icon";
  AnalyticsConfig& config = sdk.Config;
  config.ArePushNotificationsEnabled = true;
  config.PushSenderId = AuthConstants::GOOGLE_MESSAGING_ID;
  config.PushIconId = config.PushMaterialIconId = config.PushLargeIconId = kIcon;
  config.PushTitle = GameService::Get().DevicePlatformController->GetAppName();
  config.PushActivationEvents = {"action.app.push_enabled"};

  // Comes last, so that the output and the configuration are in place when the SDK starts.
  analytics_.InitWithAnalyticsKeySecretAndUserId(
      AuthConstants::MARKETING_ANALYTICS_API_ID, AuthConstants::MARKETING_ANALYTICS_API_KEY,
      Preferences::GetText(PrefConstants::GetPlayerIdPref()));
}

void BILoggingManager::UpdatePlayerInfo() const {
  try {
    using namespace PlayerMetaUtils;
    // The values are computed before the call, so an exception from one of them means that none is
    // sent. It is logged and does not stop the constructor. The alliance is reported as 1 or 0.
    analytics_.UpdateUser(
        {{"monetization.gem_balance", GetInventoryQuantity("item_cur_hard")},
         {"monetization.credit_balance", GetInventoryQuantity("item_cur_soft")},
         {"monetization.arena_balance", GetInventoryQuantity("item_cur_pvp")},
         {"monetization.vitagel_balance", GetInventoryQuantity("item_cur_energy")},
         {"monetization.hero_balance", GetCharacterCount()},
         {"monetization.total_team_power_balance", ComputeTotalPowerFromCollection()},
         {"monetization.current_mmr_balance", GetArenaRating()},
         {"monetization.account_level", GetLevel()},
         {"monetization.alliance", GameService::Get().TarvoClient->GetGuildInfo() ? 1 : 0}});
  } catch (const std::exception& exception) {
    Debug::LogErrorFormat("[BILoggingManager] Unable to log player balance, no player model! {0}",
                          exception.what());
  }
}

void BILoggingManager::UpdateCharacterInfo() const {
  AnalyticsPayload ranks;
  for (const Row& character : Service::GetContentDatabase().GetRows(SheetId::Characters)) {
    if (!character.GetBool(CharactersColumnId::IsCollectible)) continue;
    const std::string_view uid = character.GetUid();
    const auto owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
    // `CanRankUp` and `CanUnlock` fill these two through references; their results are not needed.
    // An owned character counts towards its next rank, a locked one towards being unlocked.
    int32_t shards = 0;
    int32_t required = 0;
    if (owned) {
      CharacterDataUtils::CanRankUp(owned.get(), shards, required);
    } else {
      CharacterDataUtils::CanUnlock(uid, shards, required);
    }
    // Rank 0 stands for a locked character.
    ranks.Add(Format("rank.{0}", uid), owned ? owned->Rank : 0);
    // With 30 of 50 shards this reports 20. With 60 of 50 it reports 0, not a negative number.
    ranks.Add(Format("shards_till_rankup.{0}", uid), std::max(0, required - shards));
  }
  analytics_.UpdateUser(ranks);
}

void BILoggingManager::LogCustomEvent(std::string_view name, const AnalyticsPayload& payload,
                                      bool replicate_to_splunk) {
  analytics_.LogCustomEvent(name, payload);
  if (!replicate_to_splunk) return;
  // Builds a line such as `BI_EVENT: name:action.login level:5 context:balance`.
  std::string line = Format("BI_EVENT: name:{0}", name);
  for (const auto& [key, text] : payload.GetFields()) line += Format(" {0}:{1}", key, text);
  Debug::LogInfo(line);
}

}  // namespace Vantor
