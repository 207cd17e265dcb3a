/*
 * Declares the binding for the shop UI, built around a tab list, a list of store cards and a
 * restock notice with a timer. The list macro feeds VANTOR_BINDING, and the backgrounds, dividers
 * and scrollbar parts are tagged SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The divider names are not a running series: the list has Divider4Image, DividerImage and
   Divider1Image, so code cannot count through them. The restock container has its own USED row
   next to its two labels. */
#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IElement, BgElement)                   \
  SPARE(ISpriteImage, BgImage)                 \
  SPARE(ISpriteImage, BgGroundImage)           \
  SPARE(IElement, NavElement)                  \
  SPARE(ISpriteImage, TabBgImage)              \
  USED(IListBox, TabsListBox)                  \
  SPARE(ISpriteImage, TabBgStrokeImage)        \
  SPARE(IElement, GrdDividersElement)          \
  SPARE(ISpriteImage, Divider4Image)           \
  SPARE(ISpriteImage, DividerImage)            \
  SPARE(ISpriteImage, Divider1Image)           \
  SPARE(ISpriteImage, ScrollbarImage)          \
  SPARE(IElement, SlidingAreaElement)          \
  SPARE(ISpriteImage, HandleImage)             \
  SPARE(IElement, StoreCardsElement)           \
  SPARE(ISpriteImage, StoreCardsViewportImage) \
  USED(IListBox, GrdStoreCardsListBox)         \
  USED(IElement, RestockElement)               \
  USED(ILabel, RestockLabel)                   \
  USED(ILabel, RestockTimerLabel)
VANTOR_BINDING(ShopElements, "ui_shop", ELEMENTS)
#undef ELEMENTS
