/*
 * Declares a tooltip binding with a role image and a label USED, and its background SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)         \
  USED(IElement, RootElement)         \
  SPARE(ISpriteImage, TooltipBgImage) \
  USED(ISpriteImage, RoleImage)       \
  USED(ILabel, TooltipLabel)
VANTOR_BINDING(TooltipElements, "ui_tooltip", ELEMENTS)
#undef ELEMENTS
