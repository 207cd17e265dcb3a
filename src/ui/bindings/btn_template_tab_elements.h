/*
 * Binds `btn_template_tab`, where only the root is used; its spare button shares the name
 * `TabMissionButton` with the mission tab.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)      \
  USED(IElement, RootElement)      \
  SPARE(IButton, TabMissionButton) \
  SPARE(ISpriteImage, BgImage)     \
  SPARE(IElement, LockElement)     \
  SPARE(ISpriteImage, LockImage)   \
  SPARE(ISpriteImage, BadgeImage)  \
  SPARE(ILabel, BtnLabel)
VANTOR_BINDING(BtnTemplateTabElements, "btn_template_tab", ELEMENTS)
#undef ELEMENTS
