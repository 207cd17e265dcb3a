/*
 * Declares the binding for the shop popup, where the root and the store card list are the only
 * USED rows.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The three store card rows have the same types, names and tags as in the shop binding, but they
   belong to a separate binding type. */
#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IElement, StoreCardsElement)           \
  SPARE(ISpriteImage, StoreCardsViewportImage) \
  USED(IListBox, GrdStoreCardsListBox)         \
  SPARE(ISpriteImage, GradLeftImage)           \
  SPARE(ISpriteImage, GradRightImage)          \
  SPARE(ISpriteImage, ScrollbarImage)          \
  SPARE(IElement, SlidingAreaElement)          \
  SPARE(ISpriteImage, HandleImage)             \
  SPARE(ISpriteImage, CutoutMaskImage)
VANTOR_BINDING(ShopPopupElements, "ui_shop_popup", ELEMENTS)
#undef ELEMENTS
