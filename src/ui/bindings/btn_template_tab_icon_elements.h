/*
 * Binds `btn_template_tab_icon`, which has the entries of the plain tab except the badge; only the
 * root is used.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)      \
  USED(IElement, RootElement)      \
  SPARE(IButton, TabMissionButton) \
  SPARE(ISpriteImage, BgImage)     \
  SPARE(IElement, LockElement)     \
  SPARE(ISpriteImage, LockImage)   \
  SPARE(ILabel, BtnLabel)
VANTOR_BINDING(BtnTemplateTabIconElements, "btn_template_tab_icon", ELEMENTS)
#undef ELEMENTS
