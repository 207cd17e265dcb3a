#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(ISpriteImage, ContainerImage)        \
  SPARE(IButton, CharacterDatatapeButton)    \
  USED(ISpriteImage, BgImage)                \
  SPARE(ISpriteImage, MaskImage)             \
  USED(ISpriteImage, CharacterPortraitImage) \
  USED(ISpriteImage, BorderImage)            \
  USED(ISpriteImage, DatatapeImage)
VANTOR_BINDING(TemplateCharacterDatatapePortraitElements, "ui_template_character_datatape_portrait",
               ELEMENTS)
#undef ELEMENTS
