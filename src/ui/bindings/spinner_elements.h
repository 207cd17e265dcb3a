/*
 * Declares the binding for the spinner UI.
 */
#pragma once

#include "ui/bindings/binding.h"

/* SpinnerElement is USED as a whole, while its three images are SPARE. BotElement and
   CenterElement are separate USED rows. */
#define ELEMENTS(USED, SPARE)        \
  USED(IElement, RootElement)        \
  USED(ISpriteImage, BgImage)        \
  USED(IElement, SpinnerElement)     \
  SPARE(ISpriteImage, Spinner1Image) \
  SPARE(ISpriteImage, Spinner2Image) \
  SPARE(ISpriteImage, Spinner3Image) \
  USED(IElement, BotElement)         \
  USED(IElement, CenterElement)
VANTOR_BINDING(SpinnerElements, "ui_spinner", ELEMENTS)
#undef ELEMENTS
