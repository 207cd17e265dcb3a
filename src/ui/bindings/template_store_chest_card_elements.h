/*
 * Declares the chest store card binding, with the root as its one USED entry. Unlike the small,
 * tall and double cards it spells out its own BuyButton, currency icon and currency label instead
 * of nesting BtnTemplatePurchaseElements, so it includes no other element list.
 */
#pragma once

#include "ui/bindings/binding.h"

/* FeaturedItemLabel and ItemLabel are separate entries, one listed among the featured parts and
   one at the end. */
#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IElement, StoreCardElement)       \
  SPARE(IButton, BgButton)                \
  SPARE(ISpriteImage, BgImage)            \
  SPARE(IElement, FeaturedElement)        \
  SPARE(ISpriteImage, FeaturedBgImage)    \
  SPARE(ISpriteImage, FeaturedCoverImage) \
  SPARE(ILabel, FeaturedLabel)            \
  SPARE(ILabel, FeaturedItemLabel)        \
  SPARE(IElement, ItemChestElement)       \
  SPARE(ISpriteImage, ItemChestImage)     \
  SPARE(IElement, TimerElement)           \
  SPARE(ISpriteImage, IconTimerImage)     \
  SPARE(ILabel, TimerLabel)               \
  SPARE(IButton, BuyButton)               \
  SPARE(ISpriteImage, ConfirmBgImage)     \
  SPARE(ISpriteImage, ConfirmStrokeImage) \
  SPARE(IElement, Currency1Element)       \
  SPARE(ISpriteImage, IconCurrency1Image) \
  SPARE(ILabel, Currency1Label)           \
  SPARE(ILabel, ItemLabel)
VANTOR_BINDING(TemplateStoreChestCardElements, "ui_template_store_chest_card", ELEMENTS)
#undef ELEMENTS
