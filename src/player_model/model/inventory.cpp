/*
 * Keeps item quantities by uid, where an absent item reads as 0 and is created when something is
 * first added.
 */
#include "player_model/model/inventory.h"

#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

int32_t Inventory::GetQuantity(std::string_view uid) const {
  const auto* item = Items.Find(uid);
  return item ? (*item)->Quantity : 0;
}

void Inventory::AddItem(std::string_view uid, int32_t quantity) {
  if (!Items.ContainsKey(uid)) {
    Items.Add(uid, std::make_shared<InventoryItem>(InventoryItem{.Uid = std::string(uid)}));
  }
  int32_t& held = Items.Get(uid)->Quantity;
  held = Portway::SharedUtils::AddSaturated(held, quantity);
}

bool Inventory::RemoveItem(std::string_view uid, int32_t quantity) {
  const auto* item = Items.Find(uid);
  // An absent item is refused even for a quantity of 0, which a used-up but listed one allows.
  if (!item || (*item)->Quantity < quantity) return false;
  (*item)->Quantity -= quantity;
  return true;
}

}  // namespace Vantor::TarvoShared
