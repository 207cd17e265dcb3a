#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE) \
  USED(IElement, RootElement) \
  USED(ISpriteImage, PageImage)
VANTOR_BINDING(TemplatePaginationElements, "ui_template_pagination", ELEMENTS)
#undef ELEMENTS
