/*
 * Declares the binding for the reward results UI, which combines a background, a chest, a title, a
 * list of rewards and buttons to buy again or continue. The list macro names the elements, and
 * VANTOR_BINDING expands it into RewardResultsElements. Fourteen of the 50 rows are tagged USED,
 * covering the labels, the reward list, the buttons and a few containers, while the glow, dust,
 * flare, bokeh, hexagon and whiteout rows are SPARE. The buttons are nested bindings, so their
 * types have to be declared by the includes before the list is expanded.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"

/* The buy-again part has two container rows, one for the labels and one for the buttons, so a
   change to that part as a whole concerns both. By name, BuyAgainSingleLabel goes with
   BtnBuy1Template and BuyAgainMultipleLabel with BtnBuy10Template. Both buy buttons use the small
   icon template and could be swapped without a compile error, whereas BtnContinueTemplate has a
   different type. RewardsListBox and GrdRewardsElement are also separate rows, the first reached
   as a list box and the second as a plain element. */
#define ELEMENTS(USED, SPARE)                                            \
  USED(IElement, RootElement)                                            \
  USED(IElement, RewardResultsElement)                                   \
  USED(IElement, BgElement)                                              \
  SPARE(ISpriteImage, BgGlowWarmImage)                                   \
  SPARE(ISpriteImage, BgGlowCoolImage)                                   \
  SPARE(IElement, VfxEnviroGlowElement)                                  \
  SPARE(IElement, CoreGlowElement)                                       \
  SPARE(IElement, DustTopElement)                                        \
  SPARE(IElement, DustLargeTopElement)                                   \
  SPARE(IElement, DustMidElement)                                        \
  SPARE(IElement, DustLargeMidElement)                                   \
  SPARE(IElement, ChestElement)                                          \
  SPARE(ISpriteImage, IconChestImage)                                    \
  USED(ILabel, ChestLabel)                                               \
  SPARE(IElement, TitleElement)                                          \
  SPARE(ISpriteImage, TitleBgImage)                                      \
  USED(ILabel, TitleRewardLabel)                                         \
  SPARE(ISpriteImage, TitleLineTopImage)                                 \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                             \
  SPARE(ISpriteImage, TitleLineBotImage)                                 \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                             \
  SPARE(IElement, VfxTitleFlareElement)                                  \
  SPARE(IElement, FlareCoreElement)                                      \
  SPARE(IElement, FlareHorizElement)                                     \
  SPARE(IElement, FlareGlowElement)                                      \
  SPARE(IElement, FlareRingElement)                                      \
  SPARE(IElement, FlareRaysElement)                                      \
  SPARE(IElement, BokehLeftElement)                                      \
  SPARE(IElement, BokehRightElement)                                     \
  SPARE(IElement, FlareLinesElement)                                     \
  SPARE(IElement, Hexagons1Element)                                      \
  SPARE(IElement, Hexagons2Element)                                      \
  SPARE(IElement, Hexagons3Element)                                      \
  SPARE(IElement, Hexagons4Element)                                      \
  SPARE(IElement, RewardsElement)                                        \
  USED(IListBox, RewardsListBox)                                         \
  SPARE(ISpriteImage, RewardCardsViewportBotImage)                       \
  USED(IElement, GrdRewardsElement)                                      \
  SPARE(ISpriteImage, GridGradLeftImage)                                 \
  SPARE(ISpriteImage, GridGradRightImage)                                \
  USED(IElement, GrdBuyAgainLabelsElement)                               \
  USED(ILabel, BuyAgainSingleLabel)                                      \
  USED(ILabel, BuyAgainMultipleLabel)                                    \
  USED(IElement, GrdBuyAgainBtnsElement)                                 \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnBuy1Template)  \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnBuy10Template) \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate)       \
  SPARE(IElement, WhiteoutElement)                                       \
  SPARE(ISpriteImage, WhiteoutImage)                                     \
  SPARE(ISpriteImage, WhiteoutInnerImage)
/* The type name, the UI string and the list belong together. The string is the header's file stem
   with a ui_ prefix, a pattern worth keeping when a binding is copied to start a new one. */
VANTOR_BINDING(RewardResultsElements, "ui_reward_results", ELEMENTS)
#undef ELEMENTS
