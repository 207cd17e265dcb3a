#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "core/logging/log_appender.h"
#include "core/vantor.h"

namespace Vantor {

class StructuredLogObject;

/// Sends the log to the backend: plain lines with the id of the player or room in front, and KPI
/// records in place of the lines that refer to them. Drops lines while nobody is logged in, KPI
/// records of servers, and warnings and errors that were already sent within the last minute.
class SplunkLogAppender final : public ILogAppender {
 public:
  static constexpr const char* NAME = "Splunk";
  static constexpr const char* DEFAULT_CHANNEL = "ClientLog";
  static constexpr const char* UPLOAD_CHANNEL = "UploadLog";
  /// The rest of a line after this prefix is sent unchanged.
  static constexpr std::string_view UPLOAD_PREFIX = "UploadLog:";

  /// Access to the game. The log outlives the game, so these functions must not own parts of it.
  struct Hooks {
    std::function<bool()> IsLoggedIn;
    std::function<void(const std::string& level, const std::string& channel,
                       const std::string& text)>
        Send;
    // These return an empty text without a player or a battle.
    std::function<std::string()> GetPlayerId;
    std::function<std::string()> GetBattleMapId;
  };

  explicit SplunkLogAppender(Hooks hooks) : hooks_(std::move(hooks)) {}

  void LogDebug(const std::string& message) override { Log(LogLevel::Debug, message); }
  void LogInfo(const std::string& message) override { Log(LogLevel::Info, message); }
  void LogWarning(const std::string& message) override { Log(LogLevel::Warning, message); }
  void LogError(const std::string& message) override { Log(LogLevel::Error, message); }
  void Log(LogLevel level, const std::string& text);

  std::string GetName() const override { return NAME; }
  void SetLogLevel(LogLevel level) override { level_ = level; }
  bool IsLevelEnabled(LogLevel level) const { return level_ >= level; }

 private:
  void LogRecord(LogLevel level, std::string_view id);
  /// Whether this warning or error was already sent within the last minute. A component that fails
  /// in each frame always logs the same.
  bool IsRepeated(LogLevel level, const std::string& text);
  std::string InjectPlayerId(const std::string& message) const;
  static std::string GetJson(const StructuredLogObject& record);
  void Send(LogLevel level, const std::string& channel, const std::string& text);

  Hooks hooks_;
  LogLevel level_ = LogLevel::Debug;
  bool is_sending_ = false;
  /// The warnings and errors of the last minute, and when each was sent, in seconds of real time.
  std::map<std::string, double> latest_errors_;
};

}  // namespace Vantor
