#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)         \
  USED(IElement, RootElement)         \
  SPARE(IElement, DangerAlertElement) \
  SPARE(ISpriteImage, IcnDangerImage)
VANTOR_BINDING(TemplateDangerAlertElements, "ui_template_danger_alert", ELEMENTS)
#undef ELEMENTS
