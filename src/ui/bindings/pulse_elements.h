/*
 * Lists the elements of "ui_pulse" for PulseElements: two plain elements under USED and two images
 * under SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* PulseElement and PulseImage share a stem, but the element is USED and the image is SPARE. */
#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  USED(IElement, PulseElement)    \
  SPARE(ISpriteImage, PulseImage) \
  SPARE(ISpriteImage, PulseEdgeImage)
/* There is no label, button or template in the list, so this binding offers no text to fill in. */
VANTOR_BINDING(PulseElements, "ui_pulse", ELEMENTS)
#undef ELEMENTS
