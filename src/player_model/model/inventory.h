#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct InventoryItem {
  OptionalText Uid;
  int32_t Quantity = 0;

  JSON_RECORD(Uid, Quantity);
};

/// All that the player has in numbers: currencies, shards, crates. What was spent stays listed with
/// a quantity of 0.
struct Inventory {
  int32_t GetQuantity(std::string_view uid) const;
  /// Stops at the greatest number there is.
  void AddItem(std::string_view uid, int32_t quantity);
  /// False, and nothing is taken, if there is less.
  bool RemoveItem(std::string_view uid, int32_t quantity);

  RecordMap<InventoryItem> Items;

  JSON_RECORD(Items);
};

}  // namespace Vantor::TarvoShared
