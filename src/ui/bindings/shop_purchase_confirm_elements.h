/*
 * Declares the binding for the purchase confirmation UI.
 */
#pragma once

#include "ui/bindings/binding.h"

/* RootElement is the only USED row; the description label and the confirm list box are SPARE here. */
#define ELEMENTS(USED, SPARE)       \
  USED(IElement, RootElement)       \
  SPARE(IElement, ItemInfoElement)  \
  SPARE(ILabel, DescriptionLabel)   \
  SPARE(IElement, ConfirmElement)   \
  SPARE(ISpriteImage, ConfirmImage) \
  SPARE(IListBox, HlgConfirmListBox)
VANTOR_BINDING(ShopPurchaseConfirmElements, "ui_shop_purchase_confirm", ELEMENTS)
#undef ELEMENTS
