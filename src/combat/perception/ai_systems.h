#pragma once

#include "entities/system_id.h"

namespace Vantor {

/// The systems that run a character's AI while the character is in play.
inline constexpr SystemId kAISystems[] = {SystemId::Aggro, SystemId::AITargeting,
                                          SystemId::Behavior};

}  // namespace Vantor
