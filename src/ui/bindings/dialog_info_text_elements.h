#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  SPARE(IElement, DialogInfoTextElement)    \
  SPARE(IElement, ContentElement)           \
  SPARE(ISpriteImage, ContentViewportImage) \
  USED(ILabel, DescriptionLabel)            \
  SPARE(ISpriteImage, ScrollCoverImage)     \
  SPARE(ISpriteImage, ScrollbarImage)       \
  SPARE(IElement, SlidingAreaElement)       \
  SPARE(ISpriteImage, HandleImage)
VANTOR_BINDING(DialogInfoTextElements, "ui_dialog_info_text", ELEMENTS)
#undef ELEMENTS
