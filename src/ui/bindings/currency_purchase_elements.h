/*
 * Declares CurrencyPurchaseElements for a currency purchase view; only the root is USED, while the
 * body text, currency image, count label and purchase button template are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"

#define ELEMENTS(USED, SPARE)          \
  USED(IElement, RootElement)          \
  SPARE(IElement, UiElement)           \
  SPARE(ILabel, BodyLabel)             \
  SPARE(IElement, CurrencyElement)     \
  SPARE(ISpriteImage, CurrencyBgImage) \
  SPARE(ISpriteImage, CurrencyImage)   \
  SPARE(ILabel, CountLabel)            \
  SPARE(ITemplate<BtnTemplatePurchaseElements>, BtnPurchaseTemplate)
VANTOR_BINDING(CurrencyPurchaseElements, "ui_currency_purchase", ELEMENTS)
#undef ELEMENTS
