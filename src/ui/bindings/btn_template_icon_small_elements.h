/*
 * Binds `btn_template_icon_small`, whose button has the same element name as in the large icon
 * template.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(IButton, PrimaryIconLargeButton) \
  SPARE(ISpriteImage, BgImage)          \
  USED(ISpriteImage, IconImage)
VANTOR_BINDING(BtnTemplateIconSmallElements, "btn_template_icon_small", ELEMENTS)
#undef ELEMENTS
