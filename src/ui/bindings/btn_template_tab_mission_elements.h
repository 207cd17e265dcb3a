/*
 * Binds `btn_template_tab_mission`, which adds three stars to a lockable tab. Each star has its
 * own getter, at indices 7 to 9, and `StarsElement` stands at 6.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  USED(IButton, TabMissionButton) \
  SPARE(ISpriteImage, BgImage)    \
  USED(IElement, LockElement)     \
  SPARE(ISpriteImage, LockImage)  \
  USED(ILabel, BtnLabel)          \
  USED(IElement, StarsElement)    \
  USED(ISpriteImage, Star1Image)  \
  USED(ISpriteImage, Star2Image)  \
  USED(ISpriteImage, Star3Image)
VANTOR_BINDING(BtnTemplateTabMissionElements, "btn_template_tab_mission", ELEMENTS)
#undef ELEMENTS
