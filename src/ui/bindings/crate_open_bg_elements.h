/*
 * Declares CrateOpenBgElements, a backdrop with a USED root and SPARE background, ground and glow
 * images, and no controls.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)        \
  USED(IElement, RootElement)        \
  SPARE(IElement, BgElement)         \
  SPARE(ISpriteImage, BgImage)       \
  SPARE(ISpriteImage, BgGroundImage) \
  SPARE(ISpriteImage, SkrimImage)    \
  SPARE(ISpriteImage, GlowImage)
VANTOR_BINDING(CrateOpenBgElements, "ui_crate_open_bg", ELEMENTS)
#undef ELEMENTS
