#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(IElement, CharacterDatatapeElement)  \
  SPARE(ISpriteImage, ContainerImage)        \
  SPARE(IButton, CharacterDatatapeButton)    \
  USED(ISpriteImage, BgImage)                \
  SPARE(ISpriteImage, MaskImage)             \
  USED(ISpriteImage, CharacterPortraitImage) \
  USED(ISpriteImage, BorderImage)            \
  USED(ISpriteImage, ChevronImage)           \
  USED(ISpriteImage, DatatapeImage)
VANTOR_BINDING(TemplateCharacterDatatapeElements, "ui_template_character_datatape", ELEMENTS)
#undef ELEMENTS
