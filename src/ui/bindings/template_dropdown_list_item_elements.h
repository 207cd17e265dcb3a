#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(ISpriteImage, RootImage)         \
  USED(IButton, DropdownListItemButton) \
  USED(ILabel, NameLabel)               \
  USED(ISpriteImage, LineImage)
VANTOR_BINDING(TemplateDropdownListItemElements, "ui_template_dropdown_listItem", ELEMENTS)
#undef ELEMENTS
