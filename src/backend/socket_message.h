#pragma once

#include <cstdint>

#include "backend/json/record.h"

namespace Vantor::Tarvo {

using Corvane::Tarvo::OptionalText;

/// A message to a room. It belongs to the backend's protocol, but is never sent.
struct SocketMessage {
  int32_t UserID = 0;
  OptionalText Cls;
  OptionalText Room;
  OptionalText Message;

  JSON_RECORD(Named("user_id", UserID), Cls, Room, Message);
};

}  // namespace Vantor::Tarvo
