#pragma once

#include "entities/system_id.h"

namespace Vantor {

/// The systems that update an AI character while it is in play.
inline constexpr SystemId kAISystems[] = {SystemId::Aggro, SystemId::AITargeting,
                                          SystemId::Behavior};

}  // namespace Vantor
