/*
 * Declares a portrait binding in which the mask and the boss background are SPARE, while the boss
 * image and label are USED beside the ordinary portrait and name.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)            \
  USED(IElement, RootElement)            \
  USED(IButton, SquadPortraitButton)     \
  USED(ILabel, NameLabel)                \
  USED(ISpriteImage, BgImage)            \
  SPARE(ISpriteImage, MaskImage)         \
  USED(ISpriteImage, SquadPortraitImage) \
  USED(ISpriteImage, BossImage)          \
  SPARE(ISpriteImage, BossBgImage)       \
  USED(ILabel, BossLabel)
VANTOR_BINDING(TemplateSquadPortraitElements, "ui_template_squad_portrait", ELEMENTS)
#undef ELEMENTS
