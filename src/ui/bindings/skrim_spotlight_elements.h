/*
 * Declares the binding for the spotlight skrim, a background made of five images.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The images are SPARE, while their common BgElement is USED alongside the root. */
#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(IElement, BgElement)             \
  SPARE(ISpriteImage, BgBottomImage)    \
  SPARE(ISpriteImage, BgSpotlightImage) \
  SPARE(ISpriteImage, BgTopImage)       \
  SPARE(ISpriteImage, BgRightImage)     \
  SPARE(ISpriteImage, BgLeftImage)
VANTOR_BINDING(SkrimSpotlightElements, "ui_skrim_spotlight", ELEMENTS)
#undef ELEMENTS
