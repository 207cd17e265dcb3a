#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, HealCostButton)          \
  SPARE(ISpriteImage, HealCostFrameImage) \
  SPARE(ILabel, HealCostLabel)            \
  SPARE(ISpriteImage, HealCostIconImage)
VANTOR_BINDING(TemplateBtnHealCostElements, "ui_template_btn_heal_cost", ELEMENTS)
#undef ELEMENTS
