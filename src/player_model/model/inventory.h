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

/// The player's countable things: currencies, shards, crates. An item that was used up stays listed
/// with a quantity of 0.
struct Inventory {
  int32_t GetQuantity(std::string_view uid) const;
  /// Saturates at the largest `int32_t`.
  void AddItem(std::string_view uid, int32_t quantity);
  /// False, and nothing is removed, if the player has fewer or never had the item.
  bool RemoveItem(std::string_view uid, int32_t quantity);

  RecordMap<InventoryItem> Items;

  JSON_RECORD(Items);
};

}  // namespace Vantor::TarvoShared
