/*
 * Declares a tab binding with the button, label and badge image USED, and the lock parts and
 * selected background SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  USED(IButton, TabTemplateButton)        \
  SPARE(ISpriteImage, TabBgSelectedImage) \
  SPARE(IElement, LockElement)            \
  SPARE(ISpriteImage, LockImage)          \
  USED(ILabel, TabLabel)                  \
  USED(ISpriteImage, BadgeImage)
VANTOR_BINDING(TemplateTabElements, "ui_template_tab", ELEMENTS)
#undef ELEMENTS
