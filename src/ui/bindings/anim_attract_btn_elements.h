/*
 * Binds the `ui_anim_attract_btn` layout to `AnimAttractBtnElements`; only the root is a `USED`
 * row, and the animated images are `SPARE`.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                 \
  USED(IElement, RootElement)                 \
  SPARE(IElement, AnimAttractBtnElement)      \
  SPARE(ISpriteImage, AnimPulseStrokeImage)   \
  SPARE(ISpriteImage, AnimInnerglowEdgeImage) \
  SPARE(ISpriteImage, AnimGlowCenteroutImage)
VANTOR_BINDING(AnimAttractBtnElements, "ui_anim_attract_btn", ELEMENTS)
#undef ELEMENTS
