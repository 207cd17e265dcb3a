#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(ISpriteImage, RootImage)  \
  SPARE(IButton, ItemButton)     \
  SPARE(ISpriteImage, ItemImage) \
  SPARE(ILabel, AmountLabel)     \
  SPARE(ILabel, NameLabel)
VANTOR_BINDING(TemplateItemNamedElements, "ui_template_item_named", ELEMENTS)
#undef ELEMENTS
