/*
 * Finds the nearest content dates around a time, so that a cached result can be kept until one of
 * them is reached. A change of the content or its revision also ends the span.
 */
#include "player_model/rules/dated_answer.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/content_revision.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor::TarvoShared {

bool Lull::Holds(int64_t time) const {
  return Before < time && time < After && Content == &GetContent() &&
         Revision == Pellix::GetContentRevision();
}

Lull FindLull(std::span<const Pellix::Column> dates, int64_t time) {
  Lull lull = {&GetContent(), Pellix::GetContentRevision(), std::numeric_limits<int64_t>::min(),
               std::numeric_limits<int64_t>::max()};
  for (const Pellix::Column column : dates) {
    for (const Pellix::Row& row : GetContent().GetRows(column.Sheet)) {
      const std::string_view text = row.GetString(column, "");
      // "0" stands for no date, too.
      if (text.empty() || text == "0") continue;
      const int64_t date = DateTimeUtils::ParseTime(text);
      // A date equal to `time` becomes both bounds. `Holds` is then false even for `time` itself,
      // so the answer is computed anew until that moment has passed.
      if (date <= time) lull.Before = std::max(lull.Before, date);
      if (date >= time) lull.After = std::min(lull.After, date);
    }
  }
  return lull;
}

}  // namespace Vantor::TarvoShared
