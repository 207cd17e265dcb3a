/*
 * Binds `btn_template_icon_large`, whose icon and selection marker are used; the two selection
 * images are spare, so reach the marker through `SelectedElement`.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(IButton, PrimaryIconLargeButton) \
  SPARE(ISpriteImage, BgImage)          \
  USED(IElement, SelectedElement)       \
  SPARE(ISpriteImage, Selected1Image)   \
  SPARE(ISpriteImage, SelectedImage)    \
  USED(ISpriteImage, IconImage)
VANTOR_BINDING(BtnTemplateIconLargeElements, "btn_template_icon_large", ELEMENTS)
#undef ELEMENTS
