#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "core/logging/log_appender.h"
#include "platform/text/format.h"

namespace Corvane::Tarvo::inline Client {

/// The log of queues and executors; silent until a logger is set. Never forward it to `Debug`: a
/// line there can become a command, and each command logs something here.
class LogManager {
 public:
  using Logger = std::function<void(Pellix::LogLevel level, const std::string& message)>;

  /// Null removes the logger.
  static void SetLogger(Logger logger) { logger_ = std::move(logger); }
  static bool HasLogger() { return logger_ != nullptr; }

  static void LogInfo(std::string_view format, const auto&... arguments) {
    Log(Pellix::LogLevel::Info, format, arguments...);
  }
  static void LogWarning(std::string_view format, const auto&... arguments) {
    Log(Pellix::LogLevel::Warning, format, arguments...);
  }
  static void LogError(std::string_view format, const auto&... arguments) {
    Log(Pellix::LogLevel::Error, format, arguments...);
  }
  static void LogException(const std::exception_ptr& exception) {
    if (logger_) logger_(Pellix::LogLevel::Error, Pellix::DescribeException(exception));
  }

 private:
  static void Log(Pellix::LogLevel level, std::string_view format, const auto&... arguments) {
    if (!logger_) return;
    logger_(level, sizeof...(arguments) == 0 ? "TARVO: " + std::string(format)
                                             : Pellix::Format(format, arguments...));
  }

  static inline Logger logger_;
};

}  // namespace Corvane::Tarvo::inline Client
