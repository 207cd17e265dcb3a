/*
 * Binds two layouts with the same elements from one list. The results are separate classes, each
 * with its own asset name and `DESCRIPTION`, so an edit to the list changes both.
 */
#pragma once

#include "ui/bindings/binding.h"

// Shared by two sizes of a button.
#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(IButton, PrimaryIconLargeButton) \
  SPARE(ISpriteImage, BgImage)          \
  SPARE(IElement, IconElement)          \
  USED(ISpriteImage, IconImage)         \
  USED(ILabel, BtnLabel)                \
  SPARE(ISpriteImage, PressImage)
VANTOR_BINDING(BtnTemplatePrimaryLargeIconElements, "btn_template_primary_large_icon", ELEMENTS)
VANTOR_BINDING(BtnTemplatePrimarySmallIconElements, "btn_template_primary_small_icon", ELEMENTS)
#undef ELEMENTS
