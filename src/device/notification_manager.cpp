/*
 * Reads the device's list of shown reminders into client events, and passes the game's
 * notifications to the device with their times turned from local to UTC. Data from the device is
 * treated as loose JSON: broken text ends the reading with a warning, and an unusable entry is
 * skipped while the rest still count.
 */
#include "device/notification_manager.h"

#include "backend/json/json_value.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "platform/math/numbers.h"
#include "platform/system/clock.h"

namespace Vantor {

using Corvane::Tarvo::JsonArray;
using Corvane::Tarvo::JsonObject;
using Corvane::Tarvo::JsonValue;

// The result points into `value`, so it must not outlive it. Null covers a value that is no
// object, an absent key and a member of another type.
template <class T>
static const T* FindMember(const JsonValue& value, std::string_view key) {
  const auto* object = std::get_if<JsonObject>(&value);
  const JsonValue* member = object ? object->Find(key) : nullptr;
  return member ? std::get_if<T>(member) : nullptr;
}

void AndroidNotificationManager::Init() {
  // Must come first, since the clearing below would empty the list that this reads.
  LogReceivedLocalNotifications();
  ClearAllPendingLocalNotifications();
  ClearReceivedLocalNotifications();
}

void AndroidNotificationManager::LogReceivedLocalNotifications() const {
  JsonValue received;
  try {
    received = Corvane::Tarvo::JsonParser::Parse(device_.GetReceivedLocalNotifications());
  } catch (const Exception& error) {
    return Debug::LogWarningFormat("The device's reminders cannot be read: {0}", error.what());
  }
  const auto* list = FindMember<JsonArray>(received, "receivedLocalNotifs");
  if (!list) return;
  for (const JsonValue& item : *list) {
    const auto* id = FindMember<std::string>(item, "notifId");
    const auto* message = FindMember<std::string>(item, "message");
    const auto* date = FindMember<std::string>(item, "date");
    int64_t milliseconds = 0;
    // An absent date is accepted and leaves 0, the Unix epoch; a date that is not a number drops
    // the entry.
    const bool is_date =
        !date || Numbers::ParseInt64(*date, milliseconds) == Numbers::ParseResult::Ok;
    if (!id || id->empty() || !is_date) continue;
    SendClientEvent(
        EventId::LocalNotificationReceived,
        Notification(*id, message ? *message : "", DateTime::FromUnixMilliseconds(milliseconds)));
  }
}

void AndroidNotificationManager::ScheduleLocalNotification(const Notification& notification) {
  // The offset is in minutes: with 120, 7200 seconds are subtracted and a local 12:00 becomes
  // 10:00 UTC.
  const DateTime utc = notification.Time.AddSeconds(-60 * int64_t{Clock::GetUtcOffset()});
  device_.ScheduleLocalNotification(
      notification.NotificationUid, notification.Message, notification.SoundName,
      std::to_string(utc.ToUnixMilliseconds()), notification.Key, notification.ObjectId);
}

void AndroidNotificationManager::BatchScheduleLocalNotifications(
    std::span<const Notification> notifications) {
  for (const Notification& notification : notifications) ScheduleLocalNotification(notification);
}

}  // namespace Vantor
