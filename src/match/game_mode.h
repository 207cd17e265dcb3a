#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

/// `ArenaPvP` is the arena, `ArenaPvE` the campaign.
PELLIX_ENUM(VantorGameMode, Invalid, ArenaPvP, ArenaPvE);

}  // namespace Vantor
