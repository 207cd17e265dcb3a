/*
 * Turns log lines into messages for the backend, along one of three paths chosen by the line's
 * prefix. Text after the upload prefix goes out as it is; a record line carries only an index, by
 * which the record is fetched, completed and written as JSON; other lines are checked for repeats
 * and get their origin in front. All three paths end in the same send function, whose flag closes
 * the entry to lines that arise while the hook runs.
 */
#include "analytics/splunk_log_appender.h"

#include "analytics/structured_log_data_manager.h"
#include "backend/json/json_writer.h"
#include "content/configs/revision_info.h"
#include "content/configs/settings.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"
#include "platform/text/text.h"

namespace Vantor {

void SplunkLogAppender::Log(LogLevel level, const std::string& text) {
  // Lines that are logged while sending would be sent in turn, endlessly.
  if (is_sending_ || !IsLevelEnabled(level) || !hooks_.IsLoggedIn()) return;
  constexpr std::string_view kRecord = StructuredLogObject::LOG_PREFIX;
  if (text.starts_with(UPLOAD_PREFIX)) {
    Send(level, UPLOAD_CHANNEL, text.substr(UPLOAD_PREFIX.size()));
  } else if (!text.starts_with(kRecord)) {
    // Only plain lines are checked for repeats; uploads and records pass however often they come.
    if (!IsRepeated(level, text)) Send(level, DEFAULT_CHANNEL, InjectPlayerId(text));
  } else if (!Settings::GetInstance().IsHeadlessServer) {
    LogRecord(level, std::string_view(text).substr(kRecord.size()));
  }
}

bool SplunkLogAppender::IsRepeated(LogLevel level, const std::string& text) {
  constexpr double kInterval = 60;
  // Less urgent levels compare greater, so debug and info lines leave here.
  if (level > LogLevel::Warning) return false;
  const double now = Clock::GetPreciseRealTime();
  // A line sent at second 100 is still held back at 159 and passes again at 160, since 100 <= 160
  // - 60.
  std::erase_if(latest_errors_, [&](const auto& line) { return line.second <= now - kInterval; });
  // An existing entry keeps its time, so a line that repeats in each frame still gets through
  // about once a minute.
  return !latest_errors_.try_emplace(text, now).second;
}

void SplunkLogAppender::LogRecord(LogLevel level, std::string_view id) {
  int32_t index = -1;
  Numbers::ParseInt32(id, index);
  const auto& records = GameService::Get().StructuredLogDataManager;
  StructuredLogObject* record = records ? records->GetObjectByIndex(index) : nullptr;
  if (!record) {
    Send(LogLevel::Warning, DEFAULT_CHANNEL, Format("Failed to log Structure Log Object {0}", id));
    return;
  }
  // With a limit of 2, the record passes with counts 0 and 1 and stops here from then on.
  if (record->GetDefinition().UseReducedLogging &&
      record->LogCount >= StructuredLogObject::REDUCED_LOGGING_MAX_LOG_COUNTS) {
    return;
  }
  // The text holds the number of earlier sends, so it is 0 in the first one.
  record->AddKeyValueData("LogCount", record->LogCount++);
  record->AddKeyValueData("ClientVersion", RevisionInfo::APP_VERSION);
  if (const std::string map = hooks_.GetBattleMapId();
      record->GetDefinition().NamesMap && !map.empty()) {
    record->AddKeyValueData("MapName", map);
  }
  if (const std::string player = hooks_.GetPlayerId(); !player.empty()) {
    record->AddKeyValueData("PlayerId", player);
  }
  // Must precede the event and the JSON, so that both contain the last keys.
  record->FinalizeData();
  if (!record->BIEventName.empty()) SendClientEvent(EventId::SplunkBIEventCreated, *record);
  Send(level, StructuredLogObject::CHANNEL, GetJson(*record));
}

std::string SplunkLogAppender::InjectPlayerId(const std::string& message) const {
  const Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer) {
    return Format("[Room:{0}] {1}", settings.HeadlessServerRoom, message);
  }
  // A client's line becomes "[PlayerId:p] [ClientVersion: v] text"; a server's line has the room
  // alone.
  const std::string line = Format("[ClientVersion: {0}] {1}", RevisionInfo::APP_VERSION, message);
  const std::string player = hooks_.GetPlayerId();
  return player.empty() ? line : Format("[PlayerId:{0}] {1}", player, line);
}

/// The record as JSON, within a second pair of braces, as the backend's reports expect.
std::string SplunkLogAppender::GetJson(const StructuredLogObject& record) {
  Corvane::Tarvo::JsonWriter json;
  json.BeginObject();
  for (const auto& [key, value] : record.GetKeyValueData()) {
    json.WriteKey(key);
    json.WriteText(value);
  }
  json.EndObject();
  return "{" + json.TakeText() + "}";
}

void SplunkLogAppender::Send(LogLevel level, const std::string& channel, const std::string& text) {
  is_sending_ = true;
  try {
    hooks_.Send(Text::ToUpper(EnumTable<LogLevel>::GetName(level)), channel, text);
  } catch (...) {
    // No exception leaves this function, so the flag is lowered even after a failed send. If it
    // stayed up, all later lines would be dropped.
    Console::WriteException(std::current_exception(), "the log for the backend");
  }
  is_sending_ = false;
}

}  // namespace Vantor
