/*
 * Binds `btn_template_purchase`; its button is named `PrimaryButton`, as in the primary template,
 * but it has an icon instead of a lock.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)   \
  USED(IElement, RootElement)   \
  USED(IButton, PrimaryButton)  \
  SPARE(ISpriteImage, BgImage)  \
  USED(IElement, IconElement)   \
  USED(ISpriteImage, IconImage) \
  USED(ILabel, BtnLabel)        \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplatePurchaseElements, "btn_template_purchase", ELEMENTS)
#undef ELEMENTS
