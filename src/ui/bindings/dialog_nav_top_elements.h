#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  USED(IElement, DialogNavTopElement)      \
  SPARE(ISpriteImage, BgImage)             \
  SPARE(IElement, LeftElement)             \
  USED(IButton, BackButton)                \
  SPARE(ISpriteImage, IconBackSpacerImage) \
  USED(ILabel, BackLabel)                  \
  SPARE(IElement, MiddleElement)           \
  SPARE(IElement, RightElement)            \
  USED(IListBox, HlgTopRightListBox)       \
  USED(IButton, HomeButton)                \
  SPARE(IElement, BadgeElement)            \
  SPARE(ISpriteImage, IconHomeSpacer1Image)
VANTOR_BINDING(DialogNavTopElements, "ui_dialog_nav_top", ELEMENTS)
#undef ELEMENTS
