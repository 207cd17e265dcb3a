#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE) \
  USED(IElement, RootElement) \
  SPARE(IElement, Ui2Element) \
  USED(ITextureImage, HyperspaceBgImage)
VANTOR_BINDING(EffectHyperspaceElements, "ui_effect_hyperspace", ELEMENTS)
#undef ELEMENTS
