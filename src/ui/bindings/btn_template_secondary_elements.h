/*
 * Binds `btn_template_secondary`; the label and `LockElement` are used, while the lock image and
 * the highlight are spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  USED(IButton, SecondaryButton) \
  SPARE(ISpriteImage, BgImage)   \
  USED(IElement, LockElement)    \
  SPARE(ISpriteImage, LockImage) \
  USED(ILabel, BtnLabel)         \
  SPARE(ISpriteImage, BgHighlightImage)
VANTOR_BINDING(BtnTemplateSecondaryElements, "btn_template_secondary", ELEMENTS)
#undef ELEMENTS
