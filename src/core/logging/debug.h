#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/logging/log_appender.h"
#include "platform/math/vector.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

class EngineLogAppender;

/// The state of the log. It is replaced when the game reloads.
struct LogContext {
  using Appender = std::shared_ptr<ILogAppender>;

  /// Creates a new context if none is current.
  static const std::shared_ptr<LogContext>& GetCurrent();
  /// With null, no context is current.
  static void Set(std::shared_ptr<LogContext> context);

  std::vector<std::vector<Appender>> AppendersMap;  // Indexed by channel.
  std::map<std::string, Appender, std::less<>> AppenderRegistry;
  uint32_t EnabledChannels = 0;  // One bit for each channel.
  std::function<void(const std::exception_ptr&)> ExceptionHandler;
  std::shared_ptr<EngineLogAppender> ConsoleAppender;
};

/// A failure after which the simulations cannot go on.
class LoggedException : public Exception {
 public:
  using Handler = std::function<void(const std::exception_ptr&)>;

  LoggedException(const std::string& message, std::exception_ptr cause)
      : Exception(message), cause_(std::move(cause)) {}

  const std::exception_ptr& GetException() const { return cause_; }

  /// Kept in the current log context; null removes it.
  static void SetExceptionHandler(Handler handler);
  /// Passes the exception's cause to the handler. Without a handler, throws `exception` again.
  static void HandleException(const LoggedException& exception);

 private:
  std::exception_ptr cause_;
};

}  // namespace Pellix

/// The program's log. Every channel has a list of appenders, which get debug texts only while the
/// channel is enabled, and all other levels always. A bad format string is logged as it stands,
/// without an exception. Main thread only.
class Debug {
 public:
  using LogChannel = Pellix::LogChannel;
  using Object = Pellix::Object;
  using Appender = Pellix::LogContext::Appender;

  /// Makes a new context current, whose only appender is the console.
  static void Init();
  /// Leaves the console as the only appender, and also enables the channel `Default`.
  static void StaticReset();

  /// If a name is registered twice, the first appender stays.
  static void RegisterLogAppender(std::string_view name, Appender appender);
  static Appender GetLogAppender(std::string_view name);
  // These change the appenders of `channel`, or of all channels, but not the registered names.
  static void AddLogAppender(const Appender& appender);
  static void RemoveLogAppender(const Appender& appender);
  static void AddAppenderToChannel(LogChannel channel, const Appender& appender);
  static void RemoveAppenderFromChannel(LogChannel channel, const Appender& appender);

  static void EnableChannel(LogChannel channel);
  static void DisableChannel(LogChannel channel);
  static bool IsEnabled(LogChannel channel);

  /// "Default:ENGINE,file|Asset:ENGINE|…": the appenders of each channel.
  static std::string SerializeAppenders();
  /// Restores the appenders of each channel, in addition to the console, which is on all of them.
  /// Names that are not registered are skipped. Logs an unreadable part, and ignores the rest.
  static void DeserializeAppenders(std::string_view serialized);

  // The text form of a `context` is written before the message.

  static void Log(std::string_view message) { Write(kDebug, kDefault, message); }
  static void Log(std::string_view message, const Object& context) {
    Write(kDebug, kDefault, InContext(context, message));
  }
  /// Puts the channel's name in brackets before the message.
  static void Log(LogChannel channel, std::string_view message);
  template <class... Arguments>
  static void LogFormat(std::string_view format, const Arguments&... arguments) {
    if (IsEnabled(kDefault)) Write(kDebug, kDefault, Text(format, arguments...));
  }
  template <class... Arguments>
  static void LogFormat(LogChannel channel, std::string_view format,
                        const Arguments&... arguments) {
    if (IsEnabled(channel)) Log(channel, Text(format, arguments...));
  }
  template <class... Arguments>
  static void LogFormat(const Object& context, std::string_view format,
                        const Arguments&... arguments) {
    if (IsEnabled(kDefault)) Log(Text(format, arguments...), context);
  }

  static void LogInfo(std::string_view message) { Write(kInfo, kDefault, message); }
  static void LogInfo(std::string_view message, const Object& context) {
    Write(kInfo, kDefault, InContext(context, message));
  }
  template <class... Arguments>
  static void LogInfoFormat(std::string_view format, const Arguments&... arguments) {
    LogInfo(Text(format, arguments...));
  }
  template <class... Arguments>
  static void LogInfoFormat(const Object& context, std::string_view format,
                            const Arguments&... arguments) {
    LogInfo(Text(format, arguments...), context);
  }

  static void LogWarning(std::string_view message, LogChannel channel = kDefault) {
    Write(kWarning, channel, message);
  }
  static void LogWarning(std::string_view message, const Object& context) {
    Write(kWarning, kDefault, InContext(context, message));
  }
  template <class... Arguments>
  static void LogWarningFormat(std::string_view format, const Arguments&... arguments) {
    LogWarning(Text(format, arguments...));
  }
  template <class... Arguments>
  static void LogWarningFormat(LogChannel channel, std::string_view format,
                               const Arguments&... arguments) {
    LogWarning(Text(format, arguments...), channel);
  }
  template <class... Arguments>
  static void LogWarningFormat(const Object& context, std::string_view format,
                               const Arguments&... arguments) {
    LogWarning(Text(format, arguments...), context);
  }

  static void LogError(std::string_view message) { Write(kError, kDefault, message); }
  static void LogError(std::string_view message, const Object& context) {
    Write(kError, kDefault, InContext(context, message));
  }
  template <class... Arguments>
  static void LogErrorFormat(std::string_view format, const Arguments&... arguments) {
    LogError(Text(format, arguments...));
  }
  template <class... Arguments>
  static void LogErrorFormat(const Object& context, std::string_view format,
                             const Arguments&... arguments) {
    LogError(Text(format, arguments...), context);
  }
  /// Logs the type, the message and the causes.
  static void LogException(const std::exception_ptr& exception) {
    LogError(Pellix::DescribeException(exception));
  }
  static void LogException(const std::exception_ptr& exception, const Object& context) {
    LogError(Pellix::DescribeException(exception), context);
  }
  /// Runs `step`. If it throws, logs the exception and returns false. Only a `LoggedException` is
  /// passed on to the caller.
  template <class Step>
  static bool Guard(Step&& step) {
    try {
      std::forward<Step>(step)();
      return true;
    } catch (const Pellix::LoggedException&) {
      throw;
    } catch (const std::exception&) {
      LogException(std::current_exception());
      return false;
    }
  }
  /// Calls each callback under its own `Guard`, so that only a `LoggedException` stops the loop.
  static void GuardEach(const auto& callbacks, const auto&... arguments) {
    for (const auto& callback : callbacks) Guard([&] { callback(arguments...); });
  }

  // Trace texts are never written.
  static void LogTrace(LogChannel, std::string_view) {}
  template <class... Arguments>
  static void LogTraceFormat(LogChannel, std::string_view, const Arguments&...) {}

  /// Throws "Assertion failed: " and the message unless `condition` holds.
  static void Assert(bool condition, std::string_view message);
  static bool IsDebugBuild();

  // For an editor's view of the world. This program has none, so nothing is drawn.
  static void DrawLine(const Pellix::Vector3& /*start*/, const Pellix::Vector3& /*end*/,
                       const Pellix::Color& /*color*/ = {1, 1, 1}, float /*seconds*/ = 0,
                       bool /*depth_test*/ = true) {}
  static void DrawRay(const Pellix::Vector3& /*start*/, const Pellix::Vector3& /*direction*/,
                      const Pellix::Color& /*color*/ = {1, 1, 1}, float /*seconds*/ = 0,
                      bool /*depth_test*/ = true) {}

 private:
  using LogLevel = Pellix::LogLevel;
  static constexpr LogLevel kDebug = LogLevel::Debug;
  static constexpr LogLevel kInfo = LogLevel::Info;
  static constexpr LogLevel kWarning = LogLevel::Warning;
  static constexpr LogLevel kError = LogLevel::Error;
  static constexpr LogChannel kDefault = LogChannel::Default;

  static void Write(LogLevel level, LogChannel channel, std::string_view message);
  static std::string InContext(const Object& context, std::string_view message);

  template <class... Arguments>
  static std::string Text(std::string_view format, const Arguments&... arguments) {
    try {
      return Pellix::Format(format, arguments...);
    } catch (const Pellix::FormatError&) {
      return std::string(format);
    }
  }
};
