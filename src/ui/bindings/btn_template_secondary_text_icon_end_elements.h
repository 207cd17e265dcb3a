/*
 * Binds `btn_template_secondary_text_icon_end`, which lists the label before the icon: `kBtnLabel`
 * is 3 and `kIconImage` is 5, not 5 and 4.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)      \
  USED(IElement, RootElement)      \
  USED(IButton, TextIconEndButton) \
  SPARE(ISpriteImage, BgImage)     \
  USED(ILabel, BtnLabel)           \
  SPARE(IElement, IconElement)     \
  USED(ISpriteImage, IconImage)    \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplateSecondaryTextIconEndElements, "btn_template_secondary_text_icon_end",
               ELEMENTS)
#undef ELEMENTS
