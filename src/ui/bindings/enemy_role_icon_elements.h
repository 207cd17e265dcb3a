#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  USED(IElement, RoleElement)     \
  USED(ISpriteImage, RoleBgImage) \
  USED(ISpriteImage, RoleImage)
VANTOR_BINDING(EnemyRoleIconElements, "ui_enemy_roleIcon", ELEMENTS)
#undef ELEMENTS
