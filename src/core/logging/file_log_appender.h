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

/// Writes a log file for the process in the data folder. Until `Activate`, it keeps the first lines
/// in memory. Errors on the console are written, with their stack traces, to an error file that all
/// runs of a day share.
class FileLogAppender final : public ILogAppender {
 public:
  static constexpr const char* NAME = "file";
  static constexpr int MAX_CACHED_LINES = 32;
  /// The limit for log files, and the same for error files. The oldest are removed.
  static constexpr int MAX_KEPT_FILES = 10;

  /// The appender of the service locator. The first call creates and registers it.
  static std::shared_ptr<FileLogAppender> GetInstance();
  /// Closes the service locator's appender, and removes it from the locator.
  static void StaticReset();
  /// Receives texts on the console. Writes errors to the error file if there is an appender.
  static void HandleLog(const std::string& message, const std::string& stack_trace,
                        ConsoleType type);

  FileLogAppender();

  /// Opens the process log. False if the file can't be opened; lines are then still cached.
  bool Activate();
  bool IsOpen() const { return log_file_.has_value(); }
  /// Closes both files. Later lines aren't written, but an error on the console reopens the error
  /// file.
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
