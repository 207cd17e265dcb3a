#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// Timed changes of stores: restocking, and bundles that are offered to each player for a limited
// time.

/// In milliseconds; 0 or less for a store that is never refreshed.
int64_t GetRefreshInterval(std::string_view store);
/// If a refresh is due, refreshes the store and marks it as seen or unseen. The first call only
/// starts the interval.
void AutoRefresh(PlayerModel& player, std::string_view store, bool is_seen);
/// Refreshes all stores that are due, and marks them as unseen. Also starts and removes offers of
/// bundles that last a limited time for each player.
void AutoRefreshAllStoresAsNeeded(PlayerModel& player);
/// Whether `AutoRefreshAllStoresAsNeeded` would change anything.
bool IsAnyStoreRefreshDue(const PlayerModel& player);

}  // namespace Vantor::TarvoShared
