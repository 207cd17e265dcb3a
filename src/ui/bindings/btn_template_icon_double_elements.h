/*
 * Binds `btn_template_icon_double`, where only the root is used, so calling the getter of the
 * button or an image gives a deprecation warning.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, PrimaryIconDoubleButton) \
  SPARE(ISpriteImage, BgImage)            \
  SPARE(ISpriteImage, Icon1Image)         \
  SPARE(ISpriteImage, Icon2Image)
VANTOR_BINDING(BtnTemplateIconDoubleElements, "btn_template_icon_double", ELEMENTS)
#undef ELEMENTS
