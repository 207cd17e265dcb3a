/*
 * Binds `ui_anim_attract` to a class of its own, although its three image rows match those of
 * `ui_anim_attract_btn` by name.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                 \
  USED(IElement, RootElement)                 \
  SPARE(IElement, AnimAttractElement)         \
  SPARE(ISpriteImage, AnimPulseStrokeImage)   \
  SPARE(ISpriteImage, AnimInnerglowEdgeImage) \
  SPARE(ISpriteImage, AnimGlowCenteroutImage)
VANTOR_BINDING(AnimAttractElements, "ui_anim_attract", ELEMENTS)
#undef ELEMENTS
