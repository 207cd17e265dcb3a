/*
 * Writes log texts to a file opened by `Activate`, and console errors to a second file named after
 * the day. Texts that arrive before the first activation wait in a limited cache and are written
 * once the file is open. `Service` holds the shared appender, which `GetInstance` creates and
 * registers, and `StaticReset` closes and releases.
 */
#include "core/logging/file_log_appender.h"

#include <algorithm>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/math/random.h"
#include "platform/system/clock.h"
#include "platform/system/folders.h"
#include "platform/text/format.h"
#include "platform/text/plain_text.h"
#include "platform/text/text.h"

namespace Pellix {

namespace {

// Also begins with `kProcessPrefix`, so `RemoveOldLogs` has to test for this prefix first.
constexpr std::string_view kErrorPrefix = "log-error-";
constexpr std::string_view kProcessPrefix = "log-";

std::string GetProcessFileName() {
  const DateTime now = Clock::GetLocalNow();
  // The hours 3 and 15 both give 3 and the year is absent, so names don't sort by age.
  // `RemoveOldLogs` therefore goes by `Changed`.
  return Format("{0}{1}-{2}-{3}-{4}-{5}-{6}-{7}.txt", kProcessPrefix, now.GetMonth(), now.GetDay(),
                now.GetHour() % 12, now.GetMinute(), now.GetSecond(), now.GetMillisecond(),
                Random::GetRange(0, 9999));
}

// The name is the same all day, so later runs on that day append to the same file.
std::string GetErrorFileName() {
  const DateTime now = Clock::GetLocalNow();
  return Format("{0}{1}-{2}-{3}.txt", kErrorPrefix, now.GetMonth(), now.GetDay(), now.GetYear());
}

std::optional<LogFile> Open(const std::string& name) {
  try {
    return Files::OpenAppend(Folders::GetData() + "/" + name);
  } catch (const FileError& e) {
    // Goes straight to the console, since a call to `Debug` could lead back to this appender.
    if (e.GetKind() == FileError::Kind::Other) Console::Write(ConsoleType::Plain, e.what());
    return std::nullopt;
  }
}

bool WriteLine(LogFile& file, std::string_view level, std::string_view message) {
  return file.WriteLine(Format("{0} [{1}] {2}", Clock::GetUtcNow().Format("H:mm:ss.fff"), level,
                               MakePlainLines(message)));
}

}  // namespace

std::shared_ptr<FileLogAppender> FileLogAppender::GetInstance() {
  std::shared_ptr<FileLogAppender> appender = Service::GetFileLogAppender();
  if (!appender) {
    appender = std::make_shared<FileLogAppender>();
    Service::SetFileLogAppender(appender);
    Debug::RegisterLogAppender(NAME, appender);
  }
  return appender;
}

void FileLogAppender::StaticReset() {
  // Closed explicitly, because the log context may still hold the appender, which would keep its
  // files open.
  if (const auto appender = Service::GetFileLogAppender()) appender->Close();
  Service::SetFileLogAppender(nullptr);
}

void FileLogAppender::HandleLog(const std::string& message, const std::string& stack_trace,
                                ConsoleType type) {
  if (!Service::HasInstance()) return;
  if (const auto appender = Service::GetFileLogAppender()) {
    appender->WriteEngineError(message, stack_trace, type);
  }
}

// Starts with an empty list rather than no list: `Log` caches lines only while the list exists.
FileLogAppender::FileLogAppender() : cached_lines_(std::in_place) {}

bool FileLogAppender::Activate() {
  // Called first, or the new file could be removed if older ones have the same time stamp.
  RemoveOldLogs();
  log_file_ = Open(GetProcessFileName());
  // The cache is untouched here, so a later successful call can still write it.
  if (!log_file_) return false;
  const std::string line(40, '-');
  Log(LogLevel::Debug, Format("{0} NEW PROCESS {1}", line, line));
  // Leaves no list behind, so lines logged after `Close` are dropped instead of cached.
  const auto cached_lines = std::exchange(cached_lines_, std::nullopt);
  if (cached_lines) {
    for (const auto& [level, message] : *cached_lines) Log(level, message);
  }
  return true;
}

void FileLogAppender::Close() {
  CloseErrorStream();
  log_file_.reset();
}

void FileLogAppender::Log(LogLevel level, const std::string& message) {
  if (!log_file_) {
    // When the cache is full, the earliest lines stay and newer ones are dropped.
    if (cached_lines_ && cached_lines_->size() < MAX_CACHED_LINES) {
      cached_lines_->emplace_back(level, message);
    }
    return;
  }
  const bool has_failed =
      !WriteLine(*log_file_, Text::ToUpper(EnumTable<LogLevel>::GetName(level)), message);
  // Warns once for each run of failures: a successful write clears the flag, so the next failure
  // is reported again.
  if (has_failed && !has_failed_) {
    Console::Write(ConsoleType::Warning, "Log lines are lost: the log file cannot be written");
  }
  has_failed_ = has_failed;
}

void FileLogAppender::WriteEngineError(const std::string& message, const std::string& stack_trace,
                                       ConsoleType type) {
  if (type != ConsoleType::Error && type != ConsoleType::Exception) return;
  // Opened at the first error, so a run without errors creates no such file. If opening fails, the
  // next error tries again.
  if (!error_file_) error_file_ = Open(GetErrorFileName());
  if (!error_file_) return;
  WriteLine(*error_file_, EnumTable<ConsoleType>::GetName(type),
            Format("Log: {0}, StackTrace: {1}", message, stack_trace));
}

void FileLogAppender::RemoveOldLogs() {
  std::vector<Files::Entry> process_logs;
  std::vector<Files::Entry> error_logs;
  try {
    for (Files::Entry& file : Files::List(Folders::GetData())) {
      if (!file.Name.ends_with(".txt")) continue;
      if (file.Name.starts_with(kErrorPrefix)) {
        error_logs.push_back(std::move(file));
      } else if (file.Name.starts_with(kProcessPrefix)) {
        process_logs.push_back(std::move(file));
      }
    }
    for (std::vector<Files::Entry>* logs : {&process_logs, &error_logs}) {
      std::ranges::sort(*logs, std::greater(), &Files::Entry::Changed);
      // The latest files come first, and one place is left for the file about to be opened: a
      // limit of 5 would keep 4 here. The limit must be at least 1, or the start index wraps
      // around.
      for (size_t i = MAX_KEPT_FILES - 1; i < logs->size(); i++) {
        Files::Remove(Folders::GetData() + "/" + (*logs)[i].Name);
      }
    }
  } catch (const FileError& e) {
    // A failure ends the cleanup, but `Activate` still goes on to open its file.
    Console::Write(ConsoleType::Warning, e.what());
  }
}

}  // namespace Pellix
