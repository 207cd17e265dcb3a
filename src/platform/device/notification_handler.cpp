/*
 * Keeps reminders in a file and not in memory: each operation loads all entries, and those that
 * change something write the whole file back. Whether a reminder was shown isn't stored but
 * follows from its time and the clock, so a pending one becomes a shown one without any call.
 * Without a `File`, loading gives no entries and saving does nothing, which leaves only the
 * console line.
 */
#include "platform/device/notification_handler.h"

#include <sstream>

#include "platform/device/device.h"
#include "platform/math/numbers.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"
#include "platform/system/files.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

/// Escapes a text for JSON. Tabs and line breaks become blanks, since `Load` needs them as
/// separators.
static std::string Escape(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    if (c == '"' || c == '\\') escaped += '\\';
    // Without the cast, the bytes of UTF-8 letters could be negative and would become blanks.
    escaped += static_cast<unsigned char>(c) < ' ' ? ' ' : c;
  }
  return escaped;
}

// Gives the form in which keys are stored, such as "crate 7" for "crate" and "7". Scheduling and
// clearing must both use it, or the comparison would miss entries whose keys contain escaped
// characters.
static std::string JoinKeys(std::string_view key, std::string_view object_id) {
  return Escape(Format("{0} {1}", key, object_id));
}

// An entry that is due in this very millisecond already counts as shown.
bool NotificationHandler::IsShown(const Entry& entry) {
  return entry.DueMs <= Clock::GetUtcNow().ToUnixMilliseconds();
}

std::string NotificationHandler::GetReceivedLocalNotifications() const {
  std::string list;
  // The entries hold finished JSON, so they are only joined with commas.
  for (const Entry& entry : Load()) {
    if (IsShown(entry)) list += (list.empty() ? "" : ",") + entry.Json;
  }
  return list.empty() ? "" : R"({"receivedLocalNotifs":[)" + list + "]}";
}

void NotificationHandler::ScheduleLocalNotification(std::string_view id, std::string_view message,
                                                    std::string_view /*sound*/,
                                                    std::string_view due_utc_ms,
                                                    std::string_view key,
                                                    std::string_view object_id) {
  if (!Device::Get().HasPlayer) return;
  Console::Write(ConsoleType::Plain,
                 Format("Notification {0} for {1}: {2}", id, due_utc_ms, message));
  std::vector<Entry> entries = Load();
  // Always adds an entry: an earlier one with the same id or keys stays in the list.
  Entry& entry = entries.emplace_back();
  Numbers::ParseInt64(due_utc_ms, entry.DueMs);
  entry.Key = JoinKeys(key, object_id);
  // Doubled braces stand for single ones in the result. The time is written from the parsed number
  // and not from the caller's text, which isn't escaped.
  entry.Json = Format(R"({{"notifId":"{0}","message":"{1}","date":"{2}"}})", Escape(id),
                      Escape(message), entry.DueMs);
  Save(entries);
}

void NotificationHandler::ClearAllNotifications() {
  RemoveIf([](const Entry& entry) { return !IsShown(entry); });
}

void NotificationHandler::ClearReceivedLocalNotifications() { RemoveIf(IsShown); }

void NotificationHandler::ClearPendingLocalNotification(std::string_view key,
                                                        std::string_view object_id) {
  // The keys are joined once, in the capture, and not again for each entry.
  RemoveIf([keys = JoinKeys(key, object_id)](const Entry& entry) {
    return !IsShown(entry) && entry.Key == keys;
  });
}

/// The file has a line for each entry: its time, keys and JSON, separated by tabs.
std::vector<NotificationHandler::Entry> NotificationHandler::Load() const {
  std::vector<Entry> entries;
  if (File.empty() || !Files::Exists(File)) return entries;
  std::istringstream lines{std::string(AsText(Files::ReadAll(File)))};
  std::string due;
  // The JSON comes last and runs to the end of the line. From "1000", "crate 7" and the JSON,
  // separated by tabs, comes an entry with a `DueMs` of 1000. If the file ends before an entry's
  // second tab, the loop ends without that entry.
  for (Entry entry; std::getline(lines, due, '\t') && std::getline(lines, entry.Key, '\t') &&
                    std::getline(lines, entry.Json);) {
    // A line whose time is no number is skipped, and the next save removes it from the file.
    if (Numbers::ParseInt64(due, entry.DueMs) == Numbers::ParseResult::Ok) entries.push_back(entry);
  }
  return entries;
}

void NotificationHandler::Save(const std::vector<Entry>& entries) const {
  if (File.empty()) return;
  std::string text;
  for (const Entry& entry : entries) {
    text += Format("{0}\t{1}\t{2}\n", entry.DueMs, entry.Key, entry.Json);
  }
  // A failed save ends in a warning, so callers go on and aren't told.
  try {
    Files::WriteAll(File, AsBytes(text));
  } catch (const FileError& error) {
    Console::Write(ConsoleType::Warning, Format("Reminders are lost: {0}", error.what()));
  }
}

// Saves only if an entry was removed, which spares a needless write. The `auto` parameter makes
// this a template, and as its body stands here, only this file can call it.
void NotificationHandler::RemoveIf(auto&& is_over) const {
  std::vector<Entry> entries = Load();
  if (std::erase_if(entries, is_over) > 0) Save(entries);
}

}  // namespace Pellix::inline Platform
