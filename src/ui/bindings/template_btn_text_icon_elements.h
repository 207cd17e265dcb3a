#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  SPARE(IButton, TemplateBtnTextButton)     \
  SPARE(IElement, ButtonBgElement)          \
  SPARE(ISpriteImage, ButtonBgImage)        \
  SPARE(ISpriteImage, ContentImage)         \
  SPARE(ISpriteImage, IconAndTextIconImage) \
  SPARE(ILabel, IconAndTextTextLabel)
VANTOR_BINDING(TemplateBtnTextIconElements, "ui_template_btn_textIcon", ELEMENTS)
#undef ELEMENTS
