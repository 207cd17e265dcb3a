/*
 * Binds `btn_template_tab_side`, where the root, `LockElement` and the label are used; the button
 * itself is spare, so its getter gives a deprecation warning.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  SPARE(IButton, TabSideButton)         \
  SPARE(ISpriteImage, BgImage)          \
  SPARE(ISpriteImage, BgHighlightImage) \
  USED(IElement, LockElement)           \
  SPARE(ISpriteImage, LockImage)        \
  SPARE(ISpriteImage, BadgeImage)       \
  USED(ILabel, BtnLabel)
VANTOR_BINDING(BtnTemplateTabSideElements, "btn_template_tab_side", ELEMENTS)
#undef ELEMENTS
