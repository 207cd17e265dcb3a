/*
 * Plans the reminders that the device shows while the player is away. Quitting or losing the focus
 * replaces the whole plan with a new one, and the end of loading clears it. Each candidate gets a
 * raw time from its own rule, and then `CreateNotification` moves it into the permitted hours and
 * drops it if it would come too soon.
 */
#include "device/notification_event_handler.h"

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "platform/system/clock.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/reward_times.h"

namespace Vantor {

using TarvoShared::ConstantUtils::Get;

/// Converts a time of the backend to the device's clock, which may differ.
static DateTime ToLocalTime(int64_t milliseconds) {
  // Only the distance from the backend's present is used, so a wrong device clock does no harm. A
  // time 90,500 ms ahead becomes 90 seconds from now, as the division drops the rest.
  return Clock::GetLocalNow().AddSeconds((milliseconds - PlayerMetaUtils::GetTime()) / 1000);
}

static int32_t GetNumber(std::string_view uid, Column column) {
  return Service::GetContentDatabase().GetInt(uid, column);
}

NotificationEventHandler::NotificationEventHandler(NotificationHandler& device) : manager_(device) {
  manager_.Init();
  events_.OnClient(EventId::ApplicationFinishedLoading,
                   [this] { manager_.ClearAllPendingLocalNotifications(); });
  for (const EventId id : {EventId::ApplicationQuit, EventId::ApplicationLostFocus}) {
    events_.OnClient(id, [this] { RescheduleAllLocalNotifications(); });
  }
  // After this, the handler reacts to none of these events any more.
  events_.OnClient(EventId::GameReloadStarted, [this] { events_.Clear(); });
}

void NotificationEventHandler::RescheduleAllLocalNotifications() {
  // Returns before anything is cleared, so notifications that are already pending stay as they
  // are.
  if (!PlayerMetaUtils::HasPlayer() || !PlayerMetaUtils::HasCompletedFue()) return;
  // Comes before the times are worked out, since `ToLocalTime` measures from
  // `PlayerMetaUtils::GetTime()`.
  PlayerMetaUtils::UpdateTime();
  Boxed<std::vector<Notification>> scheduled;
  for (const Created& created : {GetReengagementNotification(NOTIFICATION_UID_REENGAGE_LONG),
                                 GetReengagementNotification(NOTIFICATION_UID_REENGAGE_SHORT),
                                 GetNextDailyCrateNotification(), GetFullEnergyNotification()}) {
    if (created) scheduled.Value.push_back(*created);
  }
  // Without this, each loss of focus would add another set to the pending one.
  manager_.ClearAllPendingLocalNotifications();
  manager_.BatchScheduleLocalNotifications(scheduled.Value);
  SendClientEvent(EventId::LocalNotificationsScheduled, scheduled);
}

NotificationEventHandler::Created NotificationEventHandler::GetReengagementNotification(
    std::string_view uid) {
  const int32_t hours = GetNumber(uid, NotificationsColumnId::RepeatInterval);
  // An interval of 0 or less in the content turns this reminder off.
  if (hours < 1) return std::nullopt;
  return CreateNotification(uid, Clock::GetLocalNow().AddSeconds(int64_t{hours} * 3600));
}

NotificationEventHandler::Created NotificationEventHandler::GetNextDailyCrateNotification() {
  return CreateNotification(NOTIFICATION_UID_DAILY_CRATE,
                            ToLocalTime(TarvoShared::RewardUtils::GetNextDailyCrateRewardTime(
                                PlayerMetaUtils::GetTimeZoneOffset())));
}

NotificationEventHandler::Created NotificationEventHandler::GetFullEnergyNotification() {
  using namespace TarvoShared::GameConstants;
  // With full energy, or more than the maximum, there is nothing to announce.
  const int32_t missing = Get(ENERGY_CURRENCY_MAX) - PlayerMetaUtils::GetEnergy();
  if (missing <= 0) return std::nullopt;
  // Each missing point takes one interval, given in seconds, counted from the last redemption.
  // With 3 missing and an interval of 300, the result is 900,000 ms after it. The product is
  // widened first, so it can't overflow 32 bits.
  const int64_t due = PlayerMetaUtils::GetPlayerLastEnergyRewardsRedeemedTimestamp() +
                      int64_t{missing} * 1000 * Get(REWARD_ENERGY_INTERVAL);
  return CreateNotification(NOTIFICATION_UID_VITAGEL_SHIPMENT, ToLocalTime(due));
}

NotificationEventHandler::Created NotificationEventHandler::CreateNotification(std::string_view uid,
                                                                               DateTime raw_time) {
  // The wait is measured after the shift, so a time that is too near can still qualify if it was
  // moved to a later hour.
  const DateTime time = EnsureValidNotificationTime(uid, raw_time);
  const int64_t wait =
      (time.GetTicks() - Clock::GetLocalNow().GetTicks()) / (60 * DateTime::TICKS_PER_SECOND);
  // Both sides are in whole minutes; 119 seconds count as 1.
  if (wait < GetNumber(uid, NotificationsColumnId::MinWaitTime)) return std::nullopt;
  const ContentDatabase& content = Service::GetContentDatabase();
  return Notification(
      std::string(uid),
      Service::GetLang().Get(content.GetString(uid, NotificationsColumnId::Content, "")),
      std::string(content.GetString(uid, NotificationsColumnId::SoundName, "")), time,
      std::string(uid), std::string(uid));
}

DateTime NotificationEventHandler::EnsureValidNotificationTime(std::string_view uid,
                                                               DateTime time) {
  const int32_t earliest = GetNumber(uid, NotificationsColumnId::EarliestSend);
  const int32_t latest = GetNumber(uid, NotificationsColumnId::LatestSend);
  const int hour = time.GetHour();
  // A 0 in either bound turns the limits off. The latest hour is included in full: with 21, a time
  // of 21:59 stays.
  if (earliest == 0 || latest == 0 || (hour >= earliest && hour <= latest)) return time;
  // Moves only forward and keeps the minutes. With 9 as the earliest and 21 as the latest hour,
  // 6:15 moves by 3 hours to 9:15, and 23:30 by 9 + 24 - 23 = 10 hours to 9:30 the next day.
  const int hours = hour < earliest ? earliest - hour : earliest + 24 - hour;
  return time.AddSeconds(int64_t{hours} * 3600);
}

}  // namespace Vantor
