#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  USED(IButton, CharacterPortraitButton)     \
  USED(ISpriteImage, BgImage)                \
  SPARE(ISpriteImage, MaskImage)             \
  USED(ISpriteImage, CharacterPortraitImage) \
  USED(ISpriteImage, BossImage)              \
  SPARE(ISpriteImage, BossBgImage)           \
  USED(ILabel, BossLabel)
VANTOR_BINDING(TemplateCharacterPortraitElements, "ui_template_character_portrait", ELEMENTS)
#undef ELEMENTS
