#pragma once

#include "backend/json/record.h"

namespace Vantor::Tarvo {

using Corvane::Tarvo::OptionalText;

/// The director's reply: where the servers are, and whether the game may start.
struct DirectorResult {
  /// A reply without a version is invalid.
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
