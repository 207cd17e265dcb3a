#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)       \
  USED(IElement, RootElement)       \
  USED(ILabel, StatNameLabel)       \
  SPARE(ISpriteImage, LineImage)    \
  SPARE(IElement, RightElement)     \
  USED(ILabel, StatAmountLabel)     \
  USED(IElement, IconsElement)      \
  USED(ISpriteImage, Icon1Image)    \
  SPARE(ISpriteImage, Char1BgImage) \
  USED(ISpriteImage, Char1Image)    \
  USED(ISpriteImage, Icon2Image)    \
  SPARE(ISpriteImage, Char2BgImage) \
  USED(ISpriteImage, Char2Image)    \
  USED(ISpriteImage, Icon3Image)    \
  SPARE(ISpriteImage, Char3BgImage) \
  USED(ISpriteImage, Char3Image)
VANTOR_BINDING(TemplateAllianceStatItemElements, "ui_template_alliance_stat_item", ELEMENTS)
#undef ELEMENTS
