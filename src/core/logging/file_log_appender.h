#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/logging/log_appender.h"
#include "platform/system/console.h"
#include "platform/system/files.h"

namespace Pellix {

/// Writes a log file for the process in the data folder, beginning with the first lines logged
/// before it was switched on. Errors on the console go, with their stack traces, into an error file
/// that all runs of a day share.
class FileLogAppender final : public ILogAppender {
 public:
  static constexpr const char* NAME = "file";
  static constexpr int MAX_CACHED_LINES = 32;
  /// The limit for log files, and also for error files. The oldest are removed.
  static constexpr int MAX_KEPT_FILES = 10;

  /// The appender of the service locator. The first call creates and registers it.
  static std::shared_ptr<FileLogAppender> GetInstance();
  /// Closes the locator's appender and drops it.
  static void StaticReset();
  /// For the engine's console; does nothing while there is no appender.
  static void HandleLog(const std::string& message, const std::string& stack_trace,
                        ConsoleType type);

  FileLogAppender();

  /// Opens the process log. False if the folder cannot be written; lines are then still cached.
  bool Activate();
  bool IsOpen() const { return log_file_.has_value(); }
  /// Closes both files. Later lines aren't written; a later engine error reopens the error file.
  void Close();
  void CloseErrorStream() { error_file_.reset(); }

  void LogDebug(const std::string& message) override { Log(LogLevel::Debug, message); }
  void LogInfo(const std::string& message) override { Log(LogLevel::Info, message); }
  void LogWarning(const std::string& message) override { Log(LogLevel::Warning, message); }
  void LogError(const std::string& message) override { Log(LogLevel::Error, message); }
  void Log(LogLevel level, const std::string& message);
  std::string GetName() const override { return NAME; }

 private:
  void WriteEngineError(const std::string& message, const std::string& stack_trace,
                        ConsoleType type);
  void RemoveOldLogs();

  std::optional<LogFile> log_file_;
  std::optional<LogFile> error_file_;
  bool has_failed_ = false;
  // Lines that wait for the first activation.
  std::optional<std::vector<std::pair<LogLevel, std::string>>> cached_lines_;
};

}  // namespace Pellix
