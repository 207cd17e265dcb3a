/*
 * Declares a transition screen binding close to TitleElements, with a sprite image as root and one
 * USED language variant of the logo, but without progress bar entries.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)          \
  USED(ISpriteImage, RootImage)        \
  SPARE(ISpriteImage, BgImageImage)    \
  USED(ISpriteImage, LogoEnUSImage)    \
  SPARE(ISpriteImage, LogoRuRUImage)   \
  SPARE(ISpriteImage, LogoKoKRImage)   \
  SPARE(ISpriteImage, LogoZhCNImage)   \
  SPARE(ISpriteImage, LogoZhTWImage)   \
  SPARE(IElement, LoadingGroupElement) \
  SPARE(IElement, LoadingPanelElement) \
  USED(ILabel, LoadingLabel)
VANTOR_BINDING(TransitionElements, "ui_transition", ELEMENTS)
#undef ELEMENTS
