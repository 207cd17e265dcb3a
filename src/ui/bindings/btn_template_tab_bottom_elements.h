/*
 * Binds `btn_template_tab_bottom`, where the highlight, badge and label are used, but both lock
 * entries are spare, so don't count on a lock here.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)        \
  USED(IElement, RootElement)        \
  USED(IButton, TabBottomButton)     \
  SPARE(ISpriteImage, BgImage)       \
  USED(ISpriteImage, HighlightImage) \
  SPARE(IElement, LockElement)       \
  SPARE(ISpriteImage, LockImage)     \
  USED(ISpriteImage, BadgeImage)     \
  USED(ILabel, BtnLabel)
VANTOR_BINDING(BtnTemplateTabBottomElements, "btn_template_tab_bottom", ELEMENTS)
#undef ELEMENTS
