#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

// Words that content uses for characters.

PELLIX_ENUM(CharacterType, Mechoid, Humanoid, Walker, Ship);
PELLIX_ENUM(DevelopmentStatus, None, Active, Development, Disabled, Deprecated);
PELLIX_ENUM(TagAspect, Tag, Trait, Role, Talent, ObjInter, Locomotion, Flavor);

}  // namespace Vantor
