#pragma once

#include <cstdint>
#include <string_view>

namespace Vantor::TarvoShared::BattleUtils {

// The arena's rotation of maps is the same for all players, since it only depends on the time and
// the content. Times are milliseconds since 1970.

/// The arena's map. Empty if no override applies, and content lacks maps or `PVP_MAP_TIMER`.
std::string_view GetMapId(int64_t time);
/// The row of `MapOverride` that overrides the usual rotation; empty if none does.
std::string_view GetOverrideMapUid(int64_t time);
int64_t GetTimeUntilMapChange(int64_t time);

/// Which of `count` maps is played at `time` if they change every `timer` ms; never the same twice
/// in a row if there are several. `count` and `timer` must be above 0.
int32_t GetRandomMapIndex(int64_t timer, int32_t count, int64_t time);

}  // namespace Vantor::TarvoShared::BattleUtils
