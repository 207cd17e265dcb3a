/*
 * Binds `btn_template_secondary_text_icon`, where `IconImage` is used but the `IconElement` listed
 * before it is spare, so code should work on the image.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)            \
  USED(IElement, RootElement)            \
  USED(IButton, SecondaryTextIconButton) \
  SPARE(ISpriteImage, BgImage)           \
  SPARE(IElement, IconElement)           \
  USED(ISpriteImage, IconImage)          \
  USED(ILabel, BtnLabel)                 \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplateSecondaryTextIconElements, "btn_template_secondary_text_icon", ELEMENTS)
#undef ELEMENTS
