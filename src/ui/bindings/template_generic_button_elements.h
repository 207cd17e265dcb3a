#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  SPARE(IButton, MapButtonButton) \
  SPARE(ILabel, TextLabel)
VANTOR_BINDING(TemplateGenericButtonElements, "ui_template_generic_button", ELEMENTS)
#undef ELEMENTS
