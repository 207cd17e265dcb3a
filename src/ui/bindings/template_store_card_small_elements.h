/*
 * Declares the small store card binding, which TemplateStoreCardTripleElements embeds three times.
 * RootElement alone goes through USED; the timer, item, featured, sold and badge entries are
 * SPARE, and so is the nested purchase button.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"

/* Many names match those in the double and tall card lists, yet the marking does not carry over:
   ItemLabel, TimerLabel, SoldLabel and ButtonTemplate are USED in both of those and SPARE here.
   Code written against a larger card therefore can't be assumed to fit this one. */
#define ELEMENTS(USED, SPARE)                                   \
  USED(IElement, RootElement)                                   \
  SPARE(IElement, StoreCardElement)                             \
  SPARE(IButton, BgButton)                                      \
  SPARE(ISpriteImage, BgTopImage)                               \
  SPARE(ISpriteImage, BgImage)                                  \
  SPARE(ISpriteImage, ItemBgImage)                              \
  SPARE(ISpriteImage, BgStrokeImage)                            \
  SPARE(IElement, TimerElement)                                 \
  SPARE(ISpriteImage, TimerBgImage)                             \
  SPARE(ILabel, TimerLabel)                                     \
  SPARE(IElement, TextElement)                                  \
  SPARE(ILabel, ItemLabel)                                      \
  SPARE(ITemplate<BtnTemplatePurchaseElements>, ButtonTemplate) \
  SPARE(IButton, ItemButton)                                    \
  SPARE(ISpriteImage, ItemImage)                                \
  SPARE(IElement, FeaturedElement)                              \
  SPARE(ISpriteImage, FeaturedBgImage)                          \
  SPARE(ISpriteImage, FeaturedGradImage)                        \
  SPARE(ILabel, FeaturedLabel)                                  \
  SPARE(IElement, SoldElement)                                  \
  SPARE(ISpriteImage, SoldBgImage)                              \
  SPARE(ISpriteImage, SoldGradImage)                            \
  SPARE(ISpriteImage, SoldGlowImage)                            \
  SPARE(ILabel, SoldLabel)                                      \
  SPARE(ILabel, RestockLabel)                                   \
  SPARE(IElement, BadgeElement)                                 \
  SPARE(ISpriteImage, BadgeImage)
/* The three slots of the triple card share this one type, so they can't be given different entries
   by editing this list. */
VANTOR_BINDING(TemplateStoreCardSmallElements, "ui_template_store_card_small", ELEMENTS)
#undef ELEMENTS
