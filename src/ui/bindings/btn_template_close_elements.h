/*
 * Binds `btn_template_close`; the root and button are used, and both images are spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)  \
  USED(IElement, RootElement)  \
  USED(IButton, CloseButton)   \
  SPARE(ISpriteImage, BgImage) \
  SPARE(ISpriteImage, CloseImage)
VANTOR_BINDING(BtnTemplateCloseElements, "btn_template_close", ELEMENTS)
#undef ELEMENTS
