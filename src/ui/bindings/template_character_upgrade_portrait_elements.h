#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(IButton, CharacterUpgradeButton)     \
  USED(ISpriteImage, BgImage)                \
  SPARE(ISpriteImage, MaskImage)             \
  USED(ISpriteImage, CharacterPortraitImage) \
  USED(ISpriteImage, DatatapeImage)
VANTOR_BINDING(TemplateCharacterUpgradePortraitElements, "ui_template_character_upgrade_portrait",
               ELEMENTS)
#undef ELEMENTS
