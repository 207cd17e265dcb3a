#pragma once

#include <string_view>

#include "game/payloads/menu_payloads.h"

namespace Vantor {

/// The store that a tab of the shop shows. For crates it depends on the tutorials that the player
/// has completed. Empty for a tab without a store at present.
std::string_view GetStoreUid(ShopTabType type);

/// Whether a store has nothing in stock.
bool IsSoldOut(std::string_view store);

}  // namespace Vantor
