#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)          \
  USED(ISpriteImage, RootImage)        \
  SPARE(ISpriteImage, BgImageImage)    \
  SPARE(IElement, LoadingGroupElement) \
  SPARE(IElement, LoadingPanelElement) \
  USED(ILabel, LoadingLabel)           \
  SPARE(IElement, DotsElement)         \
  SPARE(ISpriteImage, Dot1Image)       \
  SPARE(ISpriteImage, Dot2Image)       \
  SPARE(ISpriteImage, Dot3Image)       \
  USED(ILabel, FueTitleLabel)
VANTOR_BINDING(FueTitleElements, "ui_fue_title", ELEMENTS)
#undef ELEMENTS
