#pragma once

#include <string>

#include "platform/text/enum_table.h"

namespace Pellix {

/// Lower values are more severe.
PELLIX_ENUM(LogLevel, Error, Warning, Info, Debug);

PELLIX_ENUM(LogChannel, Default, Asset, Audio, Automation, Bandwidth, GameServer, Group, Loading,
            Memory, Network, Persistence, Script, Transport);

/// A destination for log texts, which arrive fully formatted.
class ILogAppender {
 public:
  virtual ~ILogAppender() = default;

  virtual void LogDebug(const std::string& message) = 0;
  virtual void LogInfo(const std::string& message) = 0;
  virtual void LogWarning(const std::string& message) = 0;
  virtual void LogError(const std::string& message) = 0;
  /// The name under which the appender is registered.
  virtual std::string GetName() const = 0;
  /// `level`: the least severe one to log. Has no effect on appenders without a filter.
  virtual void SetLogLevel(LogLevel level) { static_cast<void>(level); }
};

class ILogMetrics {
 public:
  virtual void LogMetric(const std::string& category, const std::string& type,
                         const std::string& metric, int value) = 0;

 protected:
  ~ILogMetrics() = default;
};

struct LogMetricCategory {
  static constexpr const char* Histogram = "histogram";
  static constexpr const char* Counter = "counter";
  static constexpr const char* Rate = "rate";
  static constexpr const char* RateAndTiming = "rateAndTiming";
};

struct LogMetricTypes {
  static constexpr const char* Rendering = "Rendering";
  static constexpr const char* Memory = "Memory";
};

}  // namespace Pellix
