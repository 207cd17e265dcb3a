#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct AccountDetails {
  OptionalText Name;
  int32_t Level = 1;
  /// Experience since the last level.
  int32_t Xp = 0;
  OptionalText CurrentAvatar;
  TextList UnlockedAvatars;

  JSON_RECORD(Name, Level, Xp, CurrentAvatar, UnlockedAvatars);
};

struct SupportDetails {
  void IncrementWordViolations() { WordViolationCount++; }

  int32_t WordViolationCount = 0;

  JSON_RECORD(WordViolationCount);
};

/// A setting of the client that the backend chooses.
struct ClientSetting {
  OptionalText Name;
  OptionalText Value;

  JSON_RECORD(Name, Value);
};

}  // namespace Vantor::TarvoShared
