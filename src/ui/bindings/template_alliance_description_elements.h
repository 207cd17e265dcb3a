#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  USED(ILabel, DescriptionLabel) \
  SPARE(ISpriteImage, LineImage)
VANTOR_BINDING(TemplateAllianceDescriptionElements, "ui_template_alliance_description", ELEMENTS)
#undef ELEMENTS
