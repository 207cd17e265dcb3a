#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// A quantity of an item, as a reward.
struct Loot {
  OptionalText Uid;
  int32_t Quantity = 0;

  JSON_RECORD(Uid, Quantity);
};

}  // namespace Vantor::TarvoShared
