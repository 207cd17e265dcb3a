/*
 * Turns loading times, notifications, tutorials, finished operations, chat, battles and poor
 * connections into analytics events. The constructor of `BILoggingManager` calls `ObserveActions`
 * and `ObserveBattles` once to register the handlers, which run later, when the game raises their
 * events. Most handlers build an `AnalyticsPayload` and end in `LogCustomEvent`, which also writes
 * a log line unless its last argument is false. Measured times pass through `CheckElapsedTime`
 * first, and a rejected time drops its timing event.
 */
#include "analytics/analytics.h"
#include "analytics/bi/bi_logging_manager.h"
#include "analytics/structured_log_object.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/records/notification.h"
#include "content/schema/live_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/loading_payloads.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/device/system_info.h"
#include "platform/math/numbers.h"
#include "platform/system/preferences.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/guild_info.h"
#include "player_model/rules/operation_rules.h"

namespace Vantor {
namespace {

using PlayerMetaUtils::GetInventoryQuantity;
using PlayerMetaUtils::GetLevel;

// `ConfigureSdk` lists the same text among the events that activate push notifications, so the two
// must change together.
constexpr const char* kPushEnabled = "action.app.push_enabled";

/// Steps of the tutorials that are also counted in the game's own reports.
constexpr std::string_view kImportantFunnels[] = {
    "ftue1_combat1_1", "ftue1_combat1_7", "ftue2_combat2_1", "ftue2_combat2_9",
    "ftue7_meta2_7",   "ftue8_pvp_1",     "ftue8_pvp_4",     "ftue8_pvp_5",
    "ftue8_pvp_6",     "ftue9_meta3_1",   "ftue9_meta3_17"};

// Used both as a field and as the end of the event's name, which gives
// `ad_action.push_notification`.
constexpr const char* kPushNotification = "push_notification";
constexpr const char* kLocalNotification = "local_notification";

struct NotificationRow {
  EventId Event;
  const char* Placement;
  const char* Type;
};

constexpr NotificationRow kNotifications[] = {
    {EventId::PushNotificationReceived, kPushNotification, "received"},
    {EventId::PushNotificationViewed, kPushNotification, "view"},
    {EventId::LocalNotificationReceived, kLocalNotification, "received"},
    {EventId::LocalNotificationViewed, kLocalNotification, "view"},
};

std::string GetQualityWord() {
  constexpr const char* kWords[] = {"gfx_low", "gfx_med", "gfx_hi"};
  const int tier = RenderingManager::GetRenderQualityTierSetting();
  // A tier outside the table stays visible in the reports: 3 becomes `unknown3`.
  return tier >= 0 && tier <= 2 ? kWords[tier] : Format("unknown{0}", tier);
}

const char* GetNetworkWord() {
  switch (SystemInfo::GetReachability()) {
    case Reachability::ReachableViaCarrierDataNetwork:
      return "cellular";
    case Reachability::ReachableViaLocalAreaNetwork:
      return "wifi";
    // Covers having no connection as well as values without a word of their own.
    default:
      return "unknown";
  }
}

std::string_view GetTaskType(const TarvoShared::OperationUpdatedEvent& operation) {
  const ContentDatabase& content = Service::GetContentDatabase();
  // The two kinds of operation live in separate sheets, so the type decides where the id is looked
  // up. Whatever is not persistent is read from the daily sheet.
  return operation.Type == TarvoShared::OperationType::PersistentOperation
             ? content.GetString(operation.OperationUid, OperationsPersistentColumnId::TaskType, "")
             : content.GetString(operation.OperationUid, OperationsDailyColumnId::TaskType, "");
}

}  // namespace

std::optional<int32_t> BILoggingManager::CheckElapsedTime(float seconds, std::string_view what) {
  constexpr int32_t kLongest = 3600;
  const int32_t whole = Numbers::ToInt32(seconds);
  // The limit applies to the converted number, so 3600 still passes and 3601 does not. `what`
  // serves just to name the measurement in the warning.
  if (whole <= kLongest) return whole;
  Debug::LogWarningFormat("Attempted to log invalid elapsed time {0} for {1}.", whole, what);
  return std::nullopt;
}

void BILoggingManager::LogNotification(std::string_view message, std::string_view placement,
                                       std::string_view type) {
  LogCustomEvent(Format("ad_action.{0}", placement),
                 {{"creative", message}, {"placement", placement}, {"type", type}});
}

void BILoggingManager::OnApplicationLoaded(float seconds) {
  constexpr const char* kLogin = "action.login";
  constexpr const char* kLoadTime = "timing.app.game_load";
  // Two events share the name `action.login` because the fields tier1 to tier4 carry different
  // things in each. `context` tells them apart: `settings` here, `balance` in the next one. Both
  // go out whatever the loading time was.
  LogCustomEvent(
      kLogin, {{"level", GetLevel()},
               {"tier1", Format("{0}_{1}", Settings::GetInstance().RelaySelectedRegion,
                                Lang::ExtractLanguageFromLocale(Service::GetLang().GetLocale()))},
               {"tier2", GetQualityWord()},
               {"tier3", Preferences::GetInt(PrefConstants::PREF_AIM_INVERT_Y, 0) != 0 ? "invert"
                                                                                       : "regular"},
               {"tier4", GetNetworkWord()},
               {"context", "settings"}});
  LogCustomEvent(kLogin, {{"level", GetLevel()},
                          {"tier1", GetInventoryQuantity("item_cur_hard")},
                          {"tier2", GetInventoryQuantity("item_cur_soft")},
                          {"tier3", GetInventoryQuantity("item_cur_pvp")},
                          {"tier4", GetInventoryQuantity("item_cur_energy")},
                          {"context", "balance"}});
  const std::optional<int32_t> elapsed = CheckElapsedTime(seconds, kLoadTime);
  if (!elapsed) return;
  LogCustomEvent(kLoadTime, {{"elapsed_time", *elapsed}});
  EnableRemoteNotifsIfFueDone("startup");
}

void BILoggingManager::EnableRemoteNotifsIfFueDone(std::string_view reason) {
  // `reason` is `startup` or the id of the tutorial that was just completed. As long as
  // `HasCompletedFue` is false, nothing is sent, so callers need not check it.
  if (PlayerMetaUtils::HasCompletedFue()) LogCustomEvent(kPushEnabled, {{"message", reason}});
}

void BILoggingManager::OnPoorConnection(std::string_view color, std::string_view threshold,
                                        Object* ping) {
  // The yellow and the red warning share this flag, and the first of either sets it. After a
  // yellow warning, a red one is therefore not reported by this object any more.
  if (std::exchange(has_warned_of_connection_, true)) return;
  // Null if the event came without a payload or with one of another type. The two events are then
  // sent without the ping.
  const auto* milliseconds = dynamic_cast<const Boxed<int32_t>*>(ping);
  AnalyticsPayload performance = {
      {"level", GetLevel()}, {"tier1", "poor_connection"}, {"tier2", color}};
  AnalyticsPayload navigation = {{"button_pressed", threshold}};
  if (milliseconds) {
    performance.Add("tier3", milliseconds->Value);
    navigation.Add("from_location", milliseconds->Value);
  }
  navigation.Add("module", "pvp_connection").Add("level", GetLevel());
  LogCustomEvent("action.performance", performance);
  LogCustomEvent("navigation_action", navigation);
}

void BILoggingManager::ObserveActions() {
  Observe(EventId::ApplicationFinishedLoading,
          [this](const TimingCookie& timing) { OnApplicationLoaded(timing.ElapsedTime); });
  Observe(EventId::PushNotificationsEnabled, [this](const Boxed<std::string>& reason) {
    LogCustomEvent(kPushEnabled, {{"message", reason.Value}});
  });
  for (const NotificationRow& row : kNotifications) {
    // Capturing the row by reference works because `kNotifications` has static storage and
    // outlives the handlers.
    Observe(row.Event, [this, &row](const Notification& notification) {
      LogNotification(notification.Message, row.Placement, row.Type);
    });
  }
  Observe(EventId::LocalNotificationsScheduled,
          [this](const Boxed<std::vector<Notification>>& scheduled) {
            for (const Notification& notification : scheduled.Value) {
              LogNotification(notification.Message, kLocalNotification, "sent");
            }
          });
  Observe(EventId::TutorialCompleted, [this](const Boxed<std::string>& tutorial) {
    // Each tutorial gets its own timer, so completing another within the second does not cancel
    // the first. A deque keeps its elements in place when it grows at the end, so running timers
    // are not moved. The id is copied because the handler's payload need not last until the timer
    // fires, and whether the player is done is checked only then.
    after_tutorials_.emplace_back().Start(
        1, [this, uid = tutorial.Value] { EnableRemoteNotifsIfFueDone(uid); });
  });
  // Takes the bare payload, so that a missing or unsuitable one leads to a warning here. A handler
  // with a typed parameter has no way to notice that.
  Observe(EventId::TutorialStepCompleted, [this](Object* payload) {
    const auto* step = dynamic_cast<const BITutorialLoggingEventInfo*>(payload);
    if (!step) return Debug::LogWarning("Attempted to log a null tutorial step!");
    if (step->EventName.empty()) {
      return Debug::LogWarning("Attempted to log a tutorial step with no name!");
    }
    // Joins type and number to match the entries of `kImportantFunnels`: type `ftue8_pvp` and step
    // 4 give `ftue8_pvp_4`, which is listed, while step 2 is not. A listed step is counted as a
    // KPI in addition to the analytics event below.
    const std::string key = Format("{0}_{1}", step->Type, step->StepNumber);
    if (std::ranges::find(kImportantFunnels, key) != std::end(kImportantFunnels)) {
      Analytics::LogKpi(KpiId::EventCountFueStepCompletedLogObject, key);
    }
    AnalyticsPayload details;
    details.AddIfAny("type", step->Type).Add("step_number", step->StepNumber);
    details.AddIfAny("step_name", step->StepName).AddIfAny("message", step->Message);
    LogCustomEvent(step->EventName, details, /*replicate_to_splunk=*/false);
  });
  Observe(EventId::OperationCompleted,
          [this](const Boxed<TarvoShared::OperationUpdatedEvent>& completed) {
            const TarvoShared::OperationUpdatedEvent& operation = completed.Value;
            const bool is_daily = operation.Type == TarvoShared::OperationType::DailyOperation;
            LogCustomEvent(
                "action.achievement",
                {{"level", GetLevel()},
                 {"context", is_daily ? "daily" : "persistent"},
                 {"tier1", Format("{0}_{1}", GetTaskType(operation), operation.ProgressGoal)}},
                /*replicate_to_splunk=*/false);
          });
  Observe(EventId::AllianceChatMessageSent, [this] {
    AnalyticsPayload payload = {{"level", GetLevel()}};
    const AllianceManager::Record& alliance = AllianceManager::Get().GetAllianceData();
    // The player may have no alliance data, or an alliance without a tag. The message is logged in
    // either case, just without `tier4`.
    if (alliance && alliance->Tag) payload.Add("tier4", *alliance->Tag);
    LogCustomEvent("action.alliance", payload.Add("context", "chat"));
  });
  // Forwards a structured record under the event name that it carries, with its fields unchanged.
  Observe(EventId::SplunkBIEventCreated, [this](const StructuredLogObject& record) {
    AnalyticsPayload payload;
    for (const auto& [key, text] : record.GetKeyValueDataForBI()) payload.Add(key, text);
    LogCustomEvent(record.BIEventName, payload);
  });
}

void BILoggingManager::ObserveBattles() {
  Observe(EventId::BattleLocalPlayerFinishedLoading, [this](const TimingCookie& timing) {
    const std::optional<int32_t> elapsed = CheckElapsedTime(timing.ElapsedTime, "battle_load");
    if (!elapsed) return;
    // The word goes into `context` for campaign battles. In PvP `context` already says
    // `battle_load`, so it moves to `step_name` there.
    const char* is_cache_miss = timing.IsCacheMiss ? "yes" : "no";
    AnalyticsPayload payload = {{"elapsed_time", *elapsed}};
    if (!timing.IsPvP) {
      return LogCustomEvent("timing.pve.battle_load", payload.Add("context", is_cache_miss));
    }
    payload.Add("context", "battle_load").AddIfAny("message", timing.Id);
    LogCustomEvent("timing.pvp.battle_load", payload.Add("step_name", is_cache_miss));
  });
  Observe(EventId::BattleAllPlayersFinishedLoading, [this](const TimingCookie& timing) {
    constexpr const char* kWait = "timing.pvp.wait_for_opp";
    // Only waits in PvP count, and those shorter than a second are left out.
    if (!timing.IsPvP || timing.ElapsedTime < 1) return;
    const std::optional<int32_t> elapsed = CheckElapsedTime(timing.ElapsedTime, kWait);
    if (!elapsed) return;
    // An empty context means that the opponent is a bot. The disconnect handler below reads it the
    // same way.
    AnalyticsPayload payload = {
        {"elapsed_time", *elapsed},
        {"context", timing.Context.empty() ? "bot" : timing.Context.c_str()}};
    LogCustomEvent(kWait, payload.AddIfAny("message", timing.Id));
  });
  // Sent to the backend instead of the analytics service.
  Observe(EventId::BattleLocalPlayerDisconnected, [](Object* payload) {
    // The backend is told even without a usable payload; the opponent is then given as `bot` and
    // the battle as `unknown`.
    const auto* battle = dynamic_cast<const ArenaCookie*>(payload);
    const bool is_against_player = battle && !battle->Context.empty();
    PlayerMetaUtils::NotifyArenaDisconnect(is_against_player ? battle->Context : "bot",
                                           battle ? battle->Id : "unknown");
  });
  Observe(EventId::NetworkPingWarning1Displayed,
          [this](Object* ping) { OnPoorConnection("yellow", "first_threshold", ping); });
  Observe(EventId::NetworkPingWarning2Displayed,
          [this](Object* ping) { OnPoorConnection("red", "second_threshold", ping); });
}

}  // namespace Vantor
