#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  USED(IElement, FueIntroElement) \
  USED(ILabel, TextLabel)
VANTOR_BINDING(FueIntroTextElements, "ui_fue_intro_text", ELEMENTS)
#undef ELEMENTS
