/*
 * Declares the tall store card binding, the longest of the store card lists. It joins an item
 * picture and button with a purchase template, a bonus chest, a code panel with a progress meter,
 * and badge, timer, featured and sold markers. Two kinds of nested template occur,
 * BtnTemplatePurchaseElements for the button and TemplateRewardElements for three crate slots,
 * hence both includes.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"
#include "ui/bindings/template_reward_elements.h"

/* In the code panel CodeCountLabel and MtrCodeProgressImage are USED, while CodeProgressElement
   and CodeProgressMeterElement are SPARE. MtrCodeProgressHighlightImage shares the IProgressImage
   type but is SPARE, so the list has one progress image marked USED. The bonus chest and the badge
   are marked the other way round: the element is USED and the images are SPARE. */
#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  SPARE(IElement, StoreCardElement)                            \
  SPARE(ISpriteImage, StoreCardBgImage)                        \
  SPARE(ISpriteImage, StoreCardBgBgImage)                      \
  SPARE(ISpriteImage, BgStrokeImage)                           \
  USED(IElement, BonusChestElement)                            \
  SPARE(ISpriteImage, BonusChestImage)                         \
  SPARE(ISpriteImage, BonusPlusImage)                          \
  SPARE(IElement, TextElement)                                 \
  SPARE(ISpriteImage, DescriptionBgImage)                      \
  SPARE(ISpriteImage, NamePlateBgImage)                        \
  USED(ILabel, ItemLabel)                                      \
  USED(ILabel, DescriptionLabel)                               \
  SPARE(IElement, CrateCharsElement)                           \
  SPARE(ISpriteImage, CrateGradImage)                          \
  SPARE(ITemplate<TemplateRewardElements>, CrateChar1Template) \
  SPARE(ITemplate<TemplateRewardElements>, CrateChar2Template) \
  SPARE(ITemplate<TemplateRewardElements>, CrateChar3Template) \
  USED(IElement, CodeBtnElement)                               \
  USED(IButton, CodeBtnButton)                                 \
  SPARE(ISpriteImage, CodeBtnBgImage)                          \
  USED(ILabel, CodeBtnTextLabel)                               \
  SPARE(IElement, CodeProgressElement)                         \
  USED(ILabel, CodeCountLabel)                                 \
  SPARE(IElement, CodeProgressMeterElement)                    \
  SPARE(ISpriteImage, CodeHighlightImage)                      \
  SPARE(ISpriteImage, CodeProgressBgImage)                     \
  USED(IProgressImage, MtrCodeProgressImage)                   \
  SPARE(IProgressImage, MtrCodeProgressHighlightImage)         \
  SPARE(ISpriteImage, CodeCrateImage)                          \
  SPARE(IElement, LimitElement)                                \
  SPARE(ISpriteImage, LimitBgImage)                            \
  SPARE(ILabel, LimitLabel)                                    \
  USED(ITemplate<BtnTemplatePurchaseElements>, ButtonTemplate) \
  USED(IElement, FeaturedElement)                              \
  SPARE(ISpriteImage, FeaturedBgImage)                         \
  SPARE(ISpriteImage, FeaturedGradImage)                       \
  USED(ILabel, FeaturedLabel)                                  \
  USED(IElement, SoldElement)                                  \
  SPARE(ISpriteImage, SoldBgImage)                             \
  SPARE(ISpriteImage, SoldGradImage)                           \
  SPARE(ISpriteImage, SoldGlowImage)                           \
  USED(ILabel, SoldLabel)                                      \
  SPARE(ILabel, RestockLabel)                                  \
  USED(IElement, BadgeElement)                                 \
  SPARE(ISpriteImage, BadgeImage)                              \
  USED(IElement, TimerElement)                                 \
  SPARE(ISpriteImage, TimerBgImage)                            \
  USED(ILabel, TimerLabel)                                     \
  USED(IButton, ItemButton)                                    \
  USED(ISpriteImage, ItemImage)
/* The numbered slots CrateChar1Template to CrateChar3Template have the same type and are all
   SPARE, whereas ItemButton and ItemImage, SPARE on the small card, are USED here. */
VANTOR_BINDING(TemplateStoreCardTallElements, "ui_template_store_card_tall", ELEMENTS)
#undef ELEMENTS
