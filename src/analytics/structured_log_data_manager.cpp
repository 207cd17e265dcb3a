/*
 * Creates KPI records on demand and logs those with a waiting value again from a timer that ticks
 * each second. An id is a position in the vector, so entries are only appended, never removed or
 * reordered.
 */
#include "analytics/structured_log_data_manager.h"

#include <algorithm>

#include "analytics/kpi_catalogue.h"

namespace Vantor {

StructuredLogDataManager::StructuredLogDataManager() {
  timer_.StartRepeating(1, [this] { OnTimerTick(); });
}

StructuredLogObject& StructuredLogDataManager::GetLogObject(KpiId kind, bool calculates_value) {
  // If the kind is new, the search stops at the end, which gives the next free id.
  const auto id = std::ranges::find(entries_, kind, &Entry::Kind) - entries_.begin();
  if (id == std::ssize(entries_)) {
    entries_.push_back({kind, std::make_unique<StructuredLogObject>(&GetKpiDefinition(kind),
                                                                    static_cast<int>(id))});
  }
  StructuredLogObject& record = *entries_[id].Record;
  if (calculates_value) record.CalculateValue();
  return record;
}

StructuredLogObject* StructuredLogDataManager::GetObjectByIndex(int id) const {
  return id >= 0 && id < std::ssize(entries_) ? entries_[id].Record.get() : nullptr;
}

void StructuredLogDataManager::OnTimerTick() {
  if (!TimerEnabled) return;
  // By index, since a send may make further records.
  for (size_t i = 0; i < entries_.size(); i++) {
    const StructuredLogObject& record = *entries_[i].Record;
    const int interval = record.GetDefinition().Interval;
    // The count starts at 1, so a record is due on the first enabled tick; with an interval of 10,
    // it is then due on each tenth.
    if (interval == 0 || --entries_[i].TicksRemaining > 0) continue;
    entries_[i].TicksRemaining = interval;
    if (record.ShouldLog) record.Log();
  }
}

}  // namespace Vantor
