/*
 * Binds `btn_template_primary`, where both the lock element and its image are used, so the two
 * must stay present in the layout.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)   \
  USED(IElement, RootElement)   \
  USED(IButton, PrimaryButton)  \
  SPARE(ISpriteImage, BgImage)  \
  USED(IElement, LockElement)   \
  USED(ISpriteImage, LockImage) \
  USED(ILabel, BtnLabel)        \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplatePrimaryElements, "btn_template_primary", ELEMENTS)
#undef ELEMENTS
