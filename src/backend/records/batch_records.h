#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "backend/json/json_text.h"
#include "backend/json/json_value.h"
#include "backend/json/record.h"
#include "backend/json/system_object.h"
#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Client {

// A batch of commands on its way to the backend, and the reply.

struct JsonCommand {
  Pellix::DateTime Time;
  /// Lets the backend recognise a command that is sent again; without it, the command runs twice.
  OptionalText Token;
  /// Below 2^31, since the reply repeats it as an `int32_t`.
  int64_t RequestId = 0;
  /// The command's name, such as "player.login".
  OptionalText Action;
  /// Secret: never logged.
  OptionalText Secret;
  SystemObject Args;

  JSON_RECORD(Time, Token, RequestId, Action, Secret, Args);
};

struct JsonRequest {
  /// Secret: never logged.
  OptionalText AuthKey;
  std::optional<std::vector<JsonCommand>> Commands;
  /// From the last `LoginEntry`; the backend detects a login on another device by it.
  std::optional<int64_t> LastLoginTime;
  std::optional<JsonObject> DeviceInfo;

  JSON_RECORD(AuthKey, Commands, LastLoginTime, DeviceInfo);
};

struct JsonCommandResponse {
  int32_t RequestId = 0;
  /// A `CommandStatusCode`, or a status of the game's rules.
  int32_t Status = 0;
  /// The reason for a failure, if the backend gives one.
  OptionalText Reason;
  /// Only the command's callback knows its type.
  JsonText Result;
  /// By channel; see `server_messages.h`.
  std::optional<JsonObject> Messages;

  JSON_RECORD(RequestId, Status, Reason, Result, Messages);
};

struct JsonBatchResponse {
  int32_t ProtocolVersion = 0;
  /// In the order of the commands.
  std::optional<std::vector<JsonCommandResponse>> Data;
  /// Neither set nor read.
  OptionalText ServerTime;
  Pellix::DateTime ServerTimestamp;

  JSON_RECORD(ProtocolVersion, Data, ServerTime, ServerTimestamp);
};

}  // namespace Corvane::Tarvo::inline Client
