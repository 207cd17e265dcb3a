/*
 * Binds `btn_template_secondary_icon`, which lists an icon and no label; unlike in the plain
 * secondary template, the whole lock is spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  USED(IButton, SecondaryButton) \
  SPARE(ISpriteImage, BgImage)   \
  SPARE(IElement, LockElement)   \
  SPARE(ISpriteImage, LockImage) \
  USED(ISpriteImage, IconImage)  \
  SPARE(ISpriteImage, BgHighlightImage)
VANTOR_BINDING(BtnTemplateSecondaryIconElements, "btn_template_secondary_icon", ELEMENTS)
#undef ELEMENTS
