#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  SPARE(ISpriteImage, BgGradImage)          \
  SPARE(IElement, DialogHLGElement)         \
  SPARE(IElement, ContentElement)           \
  SPARE(ISpriteImage, ContentViewportImage) \
  USED(ILabel, DescriptionLabel)            \
  SPARE(IElement, ItemElement)              \
  SPARE(ISpriteImage, ItemBgGradImage)      \
  USED(ISpriteImage, ItemImage)             \
  SPARE(ISpriteImage, ScrollCoverImage)     \
  SPARE(ISpriteImage, ScrollbarImage)       \
  SPARE(IElement, SlidingAreaElement)       \
  SPARE(ISpriteImage, HandleImage)
VANTOR_BINDING(DialogInfoElements, "ui_dialog_info", ELEMENTS)
#undef ELEMENTS
