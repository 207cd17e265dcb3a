#pragma once

#include <cstdint>

#include "backend/json/record.h"

namespace Corvane::Tarvo::inline Client {

// How a device gets an identity and proves it. Secrets and tokens are never logged.

/// Arguments of "auth.preauth.generatePlayer".
struct JsonGeneratePlayerCommand {
  JSON_RECORD();
};

/// Answers "auth.preauth.generatePlayer".
struct JsonGeneratePlayerResponse {
  OptionalText PlayerId;
  OptionalText Secret;

  JSON_RECORD(PlayerId, Secret);
};

/// Arguments of "auth.preauth.registerPlayerAndGetAuthToken".
struct JsonGenPlayerAndGetAuthTokenCommand {
  OptionalText PlayerId;
  OptionalText Secret;
  OptionalText RequestToken;

  JSON_RECORD(PlayerId, Secret, RequestToken);
};

/// Arguments of "auth.getAuthToken".
struct JsonGetAuthTokenCommand {
  OptionalText PlayerId;
  OptionalText RequestToken;

  JSON_RECORD(PlayerId, RequestToken);
};

/// The part of a request token that is signed with the player's secret.
struct RequestTokenKey {
  OptionalText UserId;
  /// Despite its name the time of signing, in seconds since 1970.
  int64_t Expires = 0;

  JSON_RECORD(UserId, Expires);
};

}  // namespace Corvane::Tarvo::inline Client
