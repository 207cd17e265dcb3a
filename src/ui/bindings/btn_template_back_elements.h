/*
 * Binds `btn_template_back`; code may rely on the root and button, but not the images.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)  \
  USED(IElement, RootElement)  \
  USED(IButton, BackButton)    \
  SPARE(ISpriteImage, BgImage) \
  SPARE(ISpriteImage, BackImage)
VANTOR_BINDING(BtnTemplateBackElements, "btn_template_back", ELEMENTS)
#undef ELEMENTS
