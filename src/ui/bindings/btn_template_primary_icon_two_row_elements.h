/*
 * Binds `btn_template_primary_icon_two_row`, where only the root is used; the button, the icon and
 * both labels are spare, so their getters are deprecated.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, PrimaryIconTwoRowButton) \
  SPARE(ISpriteImage, BgImage)            \
  SPARE(ISpriteImage, IconImage)          \
  SPARE(ILabel, CostLabel)                \
  SPARE(ILabel, TopRowLabel)              \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplatePrimaryIconTwoRowElements, "btn_template_primary_icon_two_row", ELEMENTS)
#undef ELEMENTS
