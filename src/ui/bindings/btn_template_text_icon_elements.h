/*
 * Binds `btn_template_text_icon`, where only the root is used; the button, icon and label are
 * spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  SPARE(IButton, TextIconButton) \
  SPARE(ISpriteImage, BgImage)   \
  SPARE(IElement, IconElement)   \
  SPARE(ISpriteImage, IconImage) \
  SPARE(ILabel, BtnLabel)
VANTOR_BINDING(BtnTemplateTextIconElements, "btn_template_text_icon", ELEMENTS)
#undef ELEMENTS
