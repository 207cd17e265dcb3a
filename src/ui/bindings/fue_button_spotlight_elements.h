#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  USED(ISpriteImage, ButtonSpotlightImage) \
  SPARE(ISpriteImage, BracketImage)
VANTOR_BINDING(FueButtonSpotlightElements, "ui_fue_buttonSpotlight", ELEMENTS)
#undef ELEMENTS
