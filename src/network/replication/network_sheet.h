#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

/// The kinds of replicated entities. The numbers are part of the protocol.
PELLIX_ENUM(NetworkSheet, Invalid, Character, Player, Mission, MovementNode, DynamicObject);

}  // namespace Vantor
