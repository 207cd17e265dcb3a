#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  USED(IElement, TemplateIconStatusElement) \
  USED(IElement, StatusElement)             \
  USED(ISpriteImage, IconBgImage)           \
  USED(IProgressImage, TimerFillImage)      \
  USED(ISpriteImage, FillImage)             \
  USED(ISpriteImage, IconImage)
VANTOR_BINDING(TemplateIconStatusElements, "ui_template_icon_status", ELEMENTS)
#undef ELEMENTS
