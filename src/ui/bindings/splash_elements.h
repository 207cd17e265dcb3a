/*
 * Declares the binding for the splash UI, four images under a root that is the only USED row.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)         \
  USED(IElement, RootElement)         \
  SPARE(ISpriteImage, SeparatorImage) \
  SPARE(ISpriteImage, HalvardImage)   \
  SPARE(ISpriteImage, CopyrightImage) \
  SPARE(ISpriteImage, CorvaneImage)
VANTOR_BINDING(SplashElements, "ui_splash", ELEMENTS)
#undef ELEMENTS
