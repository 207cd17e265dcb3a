#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

/// The kinds of entity that peers share. The numbers travel.
PELLIX_ENUM(NetworkSheet, Invalid, Character, Player, Mission, MovementNode, DynamicObject);

}  // namespace Vantor
