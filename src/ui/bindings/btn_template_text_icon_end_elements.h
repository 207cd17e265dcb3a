/*
 * Binds `btn_template_text_icon_end`, with the label listed before the icon; only the root is
 * used, and the rest are spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)       \
  USED(IElement, RootElement)       \
  SPARE(IButton, TextIconEndButton) \
  SPARE(ISpriteImage, BgImage)      \
  SPARE(ILabel, BtnLabel)           \
  SPARE(IElement, IconElement)      \
  SPARE(ISpriteImage, IconImage)
VANTOR_BINDING(BtnTemplateTextIconEndElements, "btn_template_text_icon_end", ELEMENTS)
#undef ELEMENTS
