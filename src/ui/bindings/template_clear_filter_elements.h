#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                      \
  USED(IElement, RootElement)                      \
  SPARE(IButton, ClearFilterButton)                \
  SPARE(ISpriteImage, ButtonBgImage)               \
  SPARE(ISpriteImage, ClearFilterCharacterBgImage) \
  SPARE(IElement, ContentElement)                  \
  SPARE(IElement, IconElement)                     \
  SPARE(IElement, TextElement)                     \
  SPARE(IElement, IconAndTextElement)              \
  SPARE(ISpriteImage, IconAndTextCloseImage)       \
  SPARE(ISpriteImage, IconAndTextRoleIconImage)    \
  SPARE(IElement, LockElement)                     \
  SPARE(IElement, HighlightElement)                \
  SPARE(IElement, BadgeElement)
VANTOR_BINDING(TemplateClearFilterElements, "ui_template_clear_filter", ELEMENTS)
#undef ELEMENTS
