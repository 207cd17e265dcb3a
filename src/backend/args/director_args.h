#pragma once

#include "backend/json/record.h"

namespace Vantor::Tarvo {

using Corvane::Tarvo::OptionalText;

/// The query with which the game asks the director where the servers are.
struct DirectorArgs {
  OptionalText ClientVersion;
  /// "ios", "android" or "other".
  OptionalText ClientPlatform;
  // From the director's last answer; empty before the first one.
  OptionalText LastDirectorVersion;
  OptionalText LastServerUrl;
  OptionalText LastLoggerUrl;
  /// When the last answer arrived: seconds since 1970, in the device's time zone.
  OptionalText LastDirectorUpdate;
  /// "newPlayer" while the device has no player.
  OptionalText PlayerId;

  JSON_RECORD(ClientVersion, ClientPlatform, LastDirectorVersion, LastServerUrl, LastLoggerUrl,
              LastDirectorUpdate, PlayerId);
};

}  // namespace Vantor::Tarvo
