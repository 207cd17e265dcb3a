#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)            \
  USED(IElement, RootElement)            \
  USED(IButton, CharacterPortraitButton) \
  SPARE(ISpriteImage, ContainerImage)    \
  USED(ISpriteImage, CharacterPortraitImage)
VANTOR_BINDING(TemplateCharacterPortraitSmallElements, "ui_template_character_portrait_small",
               ELEMENTS)
#undef ELEMENTS
