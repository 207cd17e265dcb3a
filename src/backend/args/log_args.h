#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"

namespace Vantor::TarvoShared {

// Commands to the logger.

/// Arguments of "player.log", and of "external2.log", which names no player.
struct LogArgs : PlayerIdArgs {
  /// Such as "ERROR".
  OptionalText Severity;
  OptionalText Message;
  /// Such as "ClientLog".
  OptionalText Channel;

  JSON_RECORD(Severity, Message, Named("logName", Channel), MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.logMetric".
struct LogMetricArgs : PlayerIdArgs {
  /// Always "Client".
  OptionalText Source;
  OptionalText MetricCategory;
  OptionalText MetricType;
  OptionalText MetricName;
  int32_t MetricValue = 0;

  JSON_RECORD(Source, MetricCategory, MetricType, MetricName, MetricValue,
              MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
