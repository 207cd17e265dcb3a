#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, MainmenuNewspaperButton) \
  SPARE(ISpriteImage, NewspaperImage)     \
  SPARE(IElement, TitleElement)           \
  SPARE(ILabel, NewspaperTitle1Label)     \
  SPARE(ILabel, NewspaperTitle2Label)     \
  SPARE(IElement, TagElement)             \
  SPARE(ISpriteImage, TagBgImage)         \
  SPARE(ILabel, TagTitleLabel)            \
  SPARE(ILabel, TagTimerLabel)
VANTOR_BINDING(TemplateMainmenuNewspaperElements, "ui_template_mainmenu_newspaper", ELEMENTS)
#undef ELEMENTS
