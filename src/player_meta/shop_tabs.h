#pragma once

#include <string_view>

#include "game/payloads/menu_payloads.h"

namespace Vantor {

/// Which store stands behind a tab of the shop; a newcomer's tutorials change that of the crates.
/// Empty for a tab that has none at present.
std::string_view GetStoreUid(ShopTabType type);

}  // namespace Vantor
