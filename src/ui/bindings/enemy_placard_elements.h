#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  SPARE(IElement, EnemyHealthBarElement)         \
  SPARE(ISpriteImage, EnemyHealthBarStrokeImage) \
  SPARE(ISpriteImage, EnemyHealthBarBgImage)     \
  SPARE(IProgressImage, DamageFillImage)         \
  SPARE(IProgressImage, HealthFillMaskImage)     \
  SPARE(ISpriteImage, HealthFillImage)           \
  SPARE(IElement, RoleElement)                   \
  SPARE(ISpriteImage, RoleBgImage)               \
  SPARE(ISpriteImage, RoleImage)                 \
  SPARE(ILabel, NameLabel)
VANTOR_BINDING(EnemyPlacardElements, "ui_enemy_placard", ELEMENTS)
#undef ELEMENTS
