#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  USED(IElement, MeterElement)               \
  SPARE(ISpriteImage, MeterBgImage)          \
  USED(IElement, MeterFillElement)           \
  SPARE(ISpriteImage, ProgressFillImage)     \
  SPARE(ISpriteImage, ProgressFillGlowImage) \
  USED(IElement, MeterProgressFullElement)   \
  SPARE(ISpriteImage, MeterProgressFullImage)
VANTOR_BINDING(TemplateMeterElements, "ui_template_meter", ELEMENTS)
#undef ELEMENTS
