#pragma once

#include <optional>

#include "analytics/kpi_id.h"
#include "analytics/structured_log_object.h"

namespace Vantor {

/// The definition from the id's row in `kpi_list.inc`. Some functions need the game's profiler.
const KpiDefinition& GetKpiDefinition(KpiId id);
std::optional<KpiId> FindKpiSentAtEndOf(ProfilerRegionId region);

}  // namespace Vantor
