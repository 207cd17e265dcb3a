/*
 * Binds `btn_template_info`; the icon is spare here, so only root and button are used.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)      \
  USED(IElement, RootElement)      \
  USED(IButton, PrimaryInfoButton) \
  SPARE(ISpriteImage, BgImage)     \
  SPARE(ISpriteImage, IconImage)
VANTOR_BINDING(BtnTemplateInfoElements, "btn_template_info", ELEMENTS)
#undef ELEMENTS
