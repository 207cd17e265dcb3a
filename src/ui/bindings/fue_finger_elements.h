#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)         \
  USED(ISpriteImage, RootImage)       \
  USED(ISpriteImage, RootFingerImage) \
  SPARE(ISpriteImage, RootFingerFingerImage)
VANTOR_BINDING(FueFingerElements, "ui_fue_finger", ELEMENTS)
#undef ELEMENTS
