#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                        \
  USED(IElement, RootElement)                        \
  SPARE(IElement, LogoElement)                       \
  SPARE(ISpriteImage, LogoTruneImage)                \
  SPARE(ISpriteImage, BlackRightImage)               \
  SPARE(ISpriteImage, LogoTruneBlackRightTruneImage) \
  SPARE(ISpriteImage, LogoKesImage)                  \
  SPARE(ISpriteImage, BlackLeftImage)                \
  SPARE(ISpriteImage, LogoKesBlackLeftKesImage)      \
  SPARE(IElement, GloamreachElement)                 \
  SPARE(ISpriteImage, GloamreachImage)               \
  SPARE(IElement, KestruneElement)                   \
  SPARE(ISpriteImage, KestruneRightImage)            \
  SPARE(ISpriteImage, KestruneLeftImage)             \
  SPARE(IElement, PulseElement)                      \
  SPARE(ISpriteImage, LogoPulsePulseImage)           \
  SPARE(ISpriteImage, LogoPulseImage)
VANTOR_BINDING(FueIntroLogoElements, "ui_fue_intro_logo", ELEMENTS)
#undef ELEMENTS
