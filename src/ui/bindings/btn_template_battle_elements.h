/*
 * Binds `btn_template_battle`, whose lock can be reached as a whole through `LockElement`, while
 * the image inside the list's lock entry is spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  USED(IButton, BattleButton)    \
  SPARE(ISpriteImage, BgImage)   \
  USED(IElement, LockElement)    \
  SPARE(ISpriteImage, LockImage) \
  USED(ILabel, BtnLabel)         \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplateBattleElements, "btn_template_battle", ELEMENTS)
#undef ELEMENTS
