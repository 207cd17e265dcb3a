#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, NewspaperButton)         \
  SPARE(ISpriteImage, MaskImage)          \
  SPARE(ISpriteImage, BgImage)            \
  SPARE(ISpriteImage, DarkenInnerImage)   \
  SPARE(ISpriteImage, GradientImage)      \
  SPARE(ISpriteImage, LeftStrokeImage)    \
  SPARE(ISpriteImage, RightStrokeImage)   \
  SPARE(ISpriteImage, TopStrokeImage)     \
  SPARE(ISpriteImage, BotStrokeImage)     \
  SPARE(IElement, TitleCtaElement)        \
  SPARE(ILabel, TitleCtaTopLabel)         \
  SPARE(ILabel, TitleCtaBottomLabel)      \
  SPARE(IElement, ItemsElement)           \
  SPARE(ISpriteImage, CrateImage)         \
  SPARE(ISpriteImage, GlowImage)          \
  SPARE(ISpriteImage, DataTapeBurstImage) \
  SPARE(ISpriteImage, CrystalBurstImage)  \
  SPARE(ISpriteImage, CreditBurstImage)   \
  SPARE(ISpriteImage, ItemsGlowImage)     \
  SPARE(ISpriteImage, UpgradeBurstImage)  \
  SPARE(ISpriteImage, CrystalImage)       \
  SPARE(ISpriteImage, CreditImage)        \
  SPARE(ISpriteImage, UpgradeImage)       \
  SPARE(ISpriteImage, DataTapeImage)
VANTOR_BINDING(TemplateNewspaperItemsElements, "ui_template_newspaper_items", ELEMENTS)
#undef ELEMENTS
