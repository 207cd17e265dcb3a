#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(ISpriteImage, ThumbImage)        \
  SPARE(ISpriteImage, TapAreaImage)     \
  SPARE(ISpriteImage, ThumbTapImage)    \
  SPARE(ISpriteImage, ThumbTapTapImage) \
  SPARE(ISpriteImage, GlowImage)        \
  SPARE(ISpriteImage, TapGlowImage)
VANTOR_BINDING(FueThumbElements, "ui_fue_thumb", ELEMENTS)
#undef ELEMENTS
