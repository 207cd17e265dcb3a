#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  SPARE(IButton, TemplateBtnTextButton) \
  SPARE(IElement, ButtonBgElement)      \
  SPARE(ISpriteImage, ButtonBgImage)    \
  SPARE(ISpriteImage, ContentImage)     \
  SPARE(ILabel, TextLabel)
VANTOR_BINDING(TemplateBtnTextElements, "ui_template_btn_text", ELEMENTS)
#undef ELEMENTS
