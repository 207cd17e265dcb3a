/*
 * Declares the title screen binding, whose root is a sprite image, not a plain element. Of the
 * five language variants of the title only TitleEnUSImage is USED, and the progress bar has its
 * fill element USED but its fill images SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(ISpriteImage, RootImage)              \
  SPARE(ISpriteImage, BgImageImage)          \
  USED(ISpriteImage, TitleEnUSImage)         \
  SPARE(ISpriteImage, TitleRuRUImage)        \
  SPARE(ISpriteImage, TitleKoKRImage)        \
  SPARE(ISpriteImage, TitleZhCNImage)        \
  SPARE(ISpriteImage, TitleZhTWImage)        \
  SPARE(IElement, LoadingGroupElement)       \
  SPARE(IElement, LoadingPanelElement)       \
  SPARE(ISpriteImage, CopyrightImage)        \
  USED(ISpriteImage, ProgressBgImage)        \
  USED(IElement, ProgressFillElement)        \
  SPARE(ISpriteImage, ProgressFillImage)     \
  SPARE(ISpriteImage, ProgressFillGlowImage) \
  USED(ILabel, LoadingLabel)
VANTOR_BINDING(TitleElements, "ui_title", ELEMENTS)
#undef ELEMENTS
