#pragma once

#include <string_view>

#include "game/payloads/menu_payloads.h"

namespace Vantor {

/// The store that a tab of the shop shows. For crates it changes during the tutorials. Empty if
/// content sets no store for the tab.
std::string_view GetStoreUid(ShopTabType type);

/// Whether none of a store's items is in stock. Bundles don't count.
bool IsSoldOut(std::string_view store);

}  // namespace Vantor
