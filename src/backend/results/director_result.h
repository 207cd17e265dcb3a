#pragma once

#include "backend/json/record.h"

namespace Vantor::Tarvo {

using Corvane::Tarvo::OptionalText;

/// Where the servers are, and whether the game may go on.
struct DirectorResult {
  /// An answer without it is none.
  OptionalText DirectorVersion;
  OptionalText ServerUrl;
  OptionalText LoggerUrl;
  OptionalText RelayAppId;
  /// "host:port".
  OptionalText RelayNameServer;
  bool ShouldForceUpdate = false;
  bool IsGameDown = false;
  /// The id of a text, or the text itself.
  OptionalText GameDownMessage;

  JSON_RECORD(DirectorVersion, ServerUrl, LoggerUrl, RelayAppId, RelayNameServer, ShouldForceUpdate,
              IsGameDown, GameDownMessage);
};

}  // namespace Vantor::Tarvo
