#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  USED(IElement, ItemModalElement)          \
  SPARE(ISpriteImage, ItemModalBgImage)     \
  SPARE(ISpriteImage, ItemModalStrokeImage) \
  USED(ISpriteImage, ItemImage)             \
  USED(ILabel, NameLabel)                   \
  USED(ILabel, DescriptionLabel)
VANTOR_BINDING(ItemModalElements, "ui_item_modal", ELEMENTS)
#undef ELEMENTS
