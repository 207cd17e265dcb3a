#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(ISpriteImage, RootImage)              \
  SPARE(ILabel, NameLabel)                   \
  SPARE(IProgressImage, DamageFillImage)     \
  SPARE(IProgressImage, HealthFillMaskImage) \
  SPARE(ISpriteImage, HealthFillImage)       \
  SPARE(ISpriteImage, HealthHighlightImage)
VANTOR_BINDING(EnemyHealthBarElements, "ui_enemy_health_bar", ELEMENTS)
#undef ELEMENTS
