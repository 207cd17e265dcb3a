#pragma once

#include <cstdint>

namespace Vantor::TarvoShared {

/// Alliances collect wins for their crates from `Start` to `CollectionStart`, and open the crates
/// from `CollectionStart` to `End`, when the next week begins. Crates of the
/// top tier can be opened earlier. Times are milliseconds since 1970.
struct CrateWeek {
  int64_t Start;
  int64_t CollectionStart;
  int64_t End;
};

/// The week that contains `time`. Content sets its days and hours, in UTC.
CrateWeek GetCrateWeek(int64_t time);

}  // namespace Vantor::TarvoShared
