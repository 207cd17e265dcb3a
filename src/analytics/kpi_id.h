#pragma once

namespace Vantor {

/// The kinds of KPI record.
enum class KpiId {
#define KPI(name, ...) name,
#include "analytics/kpi_list.inc"
#undef KPI
};

}  // namespace Vantor
