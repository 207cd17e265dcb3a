#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IButton, CurrencySmallButton)          \
  SPARE(ISpriteImage, IconCurrencyBackerImage) \
  SPARE(ISpriteImage, IconCurrencySmallImage)  \
  SPARE(ILabel, CurrencySmallLabel)
VANTOR_BINDING(TemplateCurrencySmallElements, "ui_template_currency_small", ELEMENTS)
#undef ELEMENTS
