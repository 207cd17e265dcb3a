#pragma once

#include "entities/system_id.h"

namespace Vantor {

/// The systems that step a character of the computer for as long as it is in play.
inline constexpr SystemId kMindSystems[] = {SystemId::Aggro, SystemId::AITargeting,
                                            SystemId::Behavior};

}  // namespace Vantor
