/*
 * Declares a store card binding built around a list box of items and a character picture, with a
 * nested purchase button. Item and description labels, a timer and a sold marker are USED as well.
 * The restock, featured and limit entries are present but SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"

/* The timer and sold groups follow one pattern: the element and its label are USED while their
   background images are SPARE. In the scrolling list, GrdItemListListBox is USED and the
   scrollbar, handle and viewport entries are SPARE. CharacterCharFullImage and
   CharacterCharFullCharFullImage differ by one repeated part, and the longer name is the USED one. */
#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  SPARE(IElement, StoreCardElement)                            \
  SPARE(ISpriteImage, StoreCardBgImage)                        \
  SPARE(ISpriteImage, StoreCardBgBgImage)                      \
  SPARE(ISpriteImage, BgStrokeImage)                           \
  SPARE(IElement, ItemListElement)                             \
  SPARE(ISpriteImage, ScrollbarImage)                          \
  SPARE(IElement, SlidingAreaElement)                          \
  SPARE(ISpriteImage, HandleImage)                             \
  SPARE(ISpriteImage, ItemListViewportImage)                   \
  USED(IListBox, GrdItemListListBox)                           \
  SPARE(IElement, NamePlateElement)                            \
  SPARE(ISpriteImage, NamePlateBgImage)                        \
  USED(IElement, CharacterElement)                             \
  SPARE(ISpriteImage, CharacterCharFullImage)                  \
  USED(ISpriteImage, CharacterCharFullCharFullImage)           \
  SPARE(IElement, NamesElement)                                \
  SPARE(ISpriteImage, NamePlateBg2Image)                       \
  USED(ILabel, DescLabel)                                      \
  USED(ILabel, ItemLabel)                                      \
  SPARE(ISpriteImage, BarTopImage)                             \
  SPARE(ISpriteImage, BarBotImage)                             \
  SPARE(ISpriteImage, BarBotGlowImage)                         \
  SPARE(ISpriteImage, BarTopGlowImage)                         \
  USED(IElement, TimerElement)                                 \
  SPARE(ISpriteImage, TimerBgImage)                            \
  USED(ILabel, TimerLabel)                                     \
  USED(ITemplate<BtnTemplatePurchaseElements>, ButtonTemplate) \
  USED(IElement, SoldElement)                                  \
  SPARE(ISpriteImage, SoldBgImage)                             \
  SPARE(ISpriteImage, SoldGradImage)                           \
  USED(ILabel, SoldLabel)                                      \
  SPARE(ILabel, RestockLabel)                                  \
  SPARE(IElement, FeaturedElement)                             \
  SPARE(ISpriteImage, FeaturedBgImage)                         \
  SPARE(ISpriteImage, FeaturedGradImage)                       \
  SPARE(ILabel, FeaturedLabel)                                 \
  SPARE(IElement, LimitElement)                                \
  SPARE(ISpriteImage, LimitBgImage)                            \
  SPARE(ILabel, LimitLabel)
/* The last argument is the bare macro name. Without parentheses after it the preprocessor does not
   expand it at this point, so the list itself is handed on to VANTOR_BINDING. */
VANTOR_BINDING(TemplateStoreCardDoubleElements, "ui_template_store_card_double", ELEMENTS)
#undef ELEMENTS
