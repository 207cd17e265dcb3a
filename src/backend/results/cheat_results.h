/*
 * Receives a list of class names with their timestamps, which are kept as text rather than
 * converted to dates.
 */
#pragma once

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct PlayerCheat {
  OptionalText ClassName;
  OptionalText Timestamp;

  JSON_RECORD(ClassName, Timestamp);
};

struct CheatListCheatsResult {
  std::optional<RecordList<PlayerCheat>> CheatList;

  JSON_RECORD(CheatList);
};

}  // namespace Vantor::TarvoShared
