/*
 * Works out the arena's map from the time and the content alone, with no stored state. An override
 * whose dates include the time comes first; otherwise time is cut into periods of equal length,
 * and each draws a map. Since a period must not repeat the map before it, the draw looks back for
 * a period that doesn't depend on its predecessor and replays from there.
 */
#include "player_model/rules/battle_maps.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <vector>

#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/date_time_utils.h"
#include "shared_support/dates.h"

namespace Vantor::TarvoShared::BattleUtils {

using Pellix::Row;

/// 0 for a missing date.
static int64_t GetTime(const Row& row, Pellix::Column column) {
  return Portway::SharedUtils::ParseCmsDateString(row.GetString(column)) * 1000;
}

/// The row that overrides the usual rotation at `time`; null if there is none.
static const Row* FindOverride(int64_t time) {
  for (const Row& row : GetContent().GetRows(SheetId::MapOverride)) {
    const int64_t begin = GetTime(row, MapOverrideColumnId::BeginDate);
    const int64_t end = GetTime(row, MapOverrideColumnId::EndDate);
    // The end is exclusive, and the first matching row wins if overrides overlap.
    if (begin != 0 && begin <= time && time < end) return &row;
  }
  return nullptr;
}

/// How many milliseconds each map is played; 0 or less if there is no rotation.
static int64_t GetMapTimer() {
  // Without maps the timer is 0, which keeps callers from dividing by it and from indexing an
  // empty list.
  if (GetContent().GetRows(SheetId::PvPMaps).empty()) return 0;
  return ConstantUtils::Get(GameConstants::PVP_MAP_TIMER) * DateTimeUtils::ONE_MINUTE_MS;
}

std::string_view GetMapId(int64_t time) {
  if (const Row* row = FindOverride(time)) return row->GetString(MapOverrideColumnId::Map, "");
  const int64_t timer = GetMapTimer();
  if (timer <= 0) return {};
  std::vector<std::string_view> maps;
  for (const Row& row : GetContent().GetRows(SheetId::PvPMaps)) maps.push_back(row.GetUid());
  // The index is a position in this list, so sorting keeps the choice independent of the order of
  // the content's rows.
  std::sort(maps.begin(), maps.end());
  const int32_t index = GetRandomMapIndex(timer, static_cast<int32_t>(maps.size()), time);
  return GetContent().GetString(maps[index], PvPMapsColumnId::MapName, "");
}

std::string_view GetOverrideMapUid(int64_t time) {
  const Row* row = FindOverride(time);
  return row ? row->GetUid() : "";
}

int64_t GetTimeUntilMapChange(int64_t time) {
  if (const Row* row = FindOverride(time)) {
    return GetTime(*row, MapOverrideColumnId::EndDate) - time;
  }
  int64_t next = std::numeric_limits<int64_t>::max();
  for (const Row& row : GetContent().GetRows(SheetId::MapOverride)) {
    const int64_t begin = GetTime(row, MapOverrideColumnId::BeginDate);
    if (begin != 0 && begin > time) next = std::min(next, begin);
  }
  const int64_t timer = GetMapTimer();
  // With a timer of 60000 at time 150000, the period has 60000 - 30000 = 30000 left, unless an
  // override starts sooner. Without a timer or a coming override, the result is the largest int64
  // less `time`.
  return timer > 0 ? std::min(timer - time % timer, next - time) : next - time;
}

namespace {

/// The random map of a period, and a second one in case the previous period has the same map.
struct Draw {
  Draw(int64_t timer, int32_t count, int64_t time) {
    constexpr int kBits = 48;
    const auto period_start = static_cast<uint64_t>(time - time % timer);
    const uint64_t random = (period_start * 0x5DEECE66D + 11) % (uint64_t{1} << kBits);
    // Takes just enough of the top bits to hold `count`. For 5 maps that is 3 bits, 0 to 7, and
    // the remainder turns 5, 6 and 7 into 0, 1 and 2.
    const int used_bits = std::bit_width(static_cast<uint32_t>(count));
    First = static_cast<int32_t>((random >> (kBits - used_bits)) % count);
    Second = (First + 1) % count;
  }

  bool SharesMapWith(const Draw& other) const {
    return First == other.First || First == other.Second || Second == other.First ||
           Second == other.Second;
  }

  int32_t First;
  int32_t Second;
};

}  // namespace

int32_t GetRandomMapIndex(int64_t timer, int32_t count, int64_t time) {
  constexpr int kMaxPeriods = 10'000;
  const auto take_turns = [&] {
    return static_cast<int32_t>(std::max<int64_t>(time / timer, 0) % count);
  };
  // Two pairs without a common map need at least four maps, so with fewer the search below could
  // never succeed.
  if (count <= 3) return take_turns();
  // A map may depend on the previous period's map: searches back for one that doesn't.
  int periods = 0;
  while (Draw(timer, count, time - periods * timer)
             .SharesMapWith(Draw(timer, count, time - (periods + 1) * timer))) {
    if (++periods == kMaxPeriods) return take_turns();
  }
  int32_t index = -1;
  // Replays forward to the asked period. Each takes its first map, or the second if the previous
  // one took the first: pairs (0, 1), (0, 1), (1, 2) give 0, 1, 2. The oldest can take its first
  // map, since its pair has no map in common with the period before it.
  for (; periods >= 0; periods--) {
    const Draw draw(timer, count, time - periods * timer);
    index = draw.First == index ? draw.Second : draw.First;
  }
  return index;
}

}  // namespace Vantor::TarvoShared::BattleUtils
