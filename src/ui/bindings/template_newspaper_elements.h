#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  USED(IButton, NewspaperButton)             \
  USED(ISpriteImage, NewspaperImage)         \
  USED(ISpriteImage, ChestImage)             \
  USED(ISpriteImage, FeaturedCharacterImage) \
  SPARE(ISpriteImage, GradientImage)         \
  SPARE(IElement, ItemsElement)              \
  SPARE(ISpriteImage, Item1Image)            \
  SPARE(ISpriteImage, Item3Image)            \
  SPARE(ISpriteImage, Item2Image)            \
  SPARE(ISpriteImage, Item4Image)            \
  USED(IElement, TitleElement)               \
  USED(ILabel, TitleTopLabel)                \
  USED(ILabel, TitleBottomLabel)             \
  USED(IElement, TagElement)                 \
  SPARE(ISpriteImage, TagBgImage)            \
  USED(ILabel, TagTitleLabel)                \
  USED(IElement, TimerElement)               \
  USED(ILabel, TagTimerLabel)                \
  USED(IElement, TitleCtaElement)            \
  USED(ILabel, TitleCtaTopLabel)             \
  USED(ILabel, TitleCtaBottomLabel)          \
  USED(IElement, BodyElement)                \
  USED(ILabel, BodyLabel)
VANTOR_BINDING(TemplateNewspaperElements, "ui_template_newspaper", ELEMENTS)
#undef ELEMENTS
