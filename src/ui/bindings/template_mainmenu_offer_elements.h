#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  USED(IButton, MainmenuOfferButton)      \
  SPARE(ISpriteImage, OfferBgImage)       \
  SPARE(IElement, TitleElement)           \
  SPARE(ISpriteImage, TitleBgImage)       \
  USED(ILabel, TitleLabel)                \
  USED(ISpriteImage, OfferImage)          \
  SPARE(IElement, TextElement)            \
  USED(ILabel, OfferLabel)                \
  USED(ILabel, AvailableLabel)            \
  USED(ILabel, TimerLabel)                \
  SPARE(IElement, VfxVitagelClaimElement) \
  SPARE(IElement, OffsetElement)          \
  SPARE(IElement, BeamsverticalElement)   \
  SPARE(IElement, SmokeleftElement)       \
  SPARE(IElement, SmokerightElement)      \
  SPARE(IElement, SparksElement)          \
  SPARE(IElement, SwirlsElement)
VANTOR_BINDING(TemplateMainmenuOfferElements, "ui_template_mainmenu_offer", ELEMENTS)
#undef ELEMENTS
