#include "shared_support/calendar.h"

#include <algorithm>

#include "shared_support/dates.h"

namespace Portway {

using Pellix::DateTime;
using SharedUtils::MoveDate;

namespace {

struct Unit {
  int64_t Ticks;
  int Months = 0;
};
/// Indexed by field.
constexpr Unit kUnits[] = {
    {DateTime::TICKS_PER_MILLISECOND},
    {DateTime::TICKS_PER_SECOND},
    {DateTime::TICKS_PER_SECOND * 60},
    {DateTime::TICKS_PER_SECOND * 3600},
    {DateTime::TICKS_PER_DAY},
    {DateTime::TICKS_PER_DAY},
    {DateTime::TICKS_PER_DAY},
    {0, 12},
    {0, 1},
};

}  // namespace

void Calendar::SetTime(DateTime time) {
  local_ = MoveDate(time, offset_, DateTime::TICKS_PER_MILLISECOND);
}

DateTime Calendar::GetTime() const {
  return MoveDate(local_, -int64_t{offset_}, DateTime::TICKS_PER_MILLISECOND);
}

int64_t Calendar::Get(Field field) const {
  switch (field) {
    case Millisecond:
      return local_.GetMillisecond();
    case Second:
      return local_.GetSecond();
    case Minute:
      return local_.GetMinute();
    case HourOfDay:
      return local_.GetHour();
    case DayOfMonth:
      return local_.GetDay();
    case DayOfWeek:  // Year 1 began with a Monday.
      return (local_.GetTicks() / DateTime::TICKS_PER_DAY + 1) % 7;
    case DayOfYear:
      return (local_.GetTicks() - DateTime(local_.GetYear(), 1, 1).GetTicks()) /
                 DateTime::TICKS_PER_DAY +
             1;
    case Month:
      return local_.GetMonth() - 1;
    case Year:
      return local_.GetYear();
  }
  return 0;
}

void Calendar::Add(Field field, int64_t count) {
  const Unit& unit = kUnits[field];
  if (unit.Months == 0) {
    local_ = MoveDate(local_, count, unit.Ticks);
    return;
  }
  // Any count beyond this limit leaves the years 1 to 9999, so it can be clamped.
  const int64_t limit = 12 * 10'000 / unit.Months;
  const int64_t months = std::clamp(count, -limit, limit) * unit.Months;
  local_ = MoveDate(local_.AddMonths(static_cast<int>(months)), 0, 0);
}

}  // namespace Portway
