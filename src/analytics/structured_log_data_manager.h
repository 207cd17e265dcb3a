#pragma once

#include <memory>
#include <vector>

#include "analytics/kpi_id.h"
#include "analytics/structured_log_object.h"
#include "core/host/timers.h"

namespace Vantor {

/// Keeps the KPI records. Each is created when it is first requested, and gets the next id.
class StructuredLogDataManager {
 public:
  StructuredLogDataManager();

  StructuredLogObject& GetLogObject(KpiId kind, bool calculates_value);
  /// Calculates the record's value and sends it.
  void LogByType(KpiId kind) { GetLogObject(kind, /*calculates_value=*/true).Log(); }
  /// Null for an unknown id.
  StructuredLogObject* GetObjectByIndex(int id) const;

  /// Whether records with an interval are sent again until they get through. Off in battles.
  bool TimerEnabled = false;

 private:
  struct Entry {
    KpiId Kind;
    std::unique_ptr<StructuredLogObject> Record;
    int TicksRemaining = 1;
  };

  void OnTimerTick();

  std::vector<Entry> entries_;  // By id.
  ViewTimer timer_;
};

}  // namespace Vantor
