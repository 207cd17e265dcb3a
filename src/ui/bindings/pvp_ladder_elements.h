/*
 * Lists the elements of "ui_pvp_ladder" for PvpLadderElements, combining ranking lists with reward
 * lists. The previous and current ladder lists each have their own container element and list box,
 * and two bottom tab templates go with them. ErrorElement and its label are listed beside the
 * ladders. Two more list boxes hold reward items, followed by a primary button template for
 * viewing all rewards.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_tab_bottom_elements.h"

/* The four list boxes are USED, while the images and Grd elements named after them are SPARE. The
   two ladders are separate list boxes, not one that is refilled: ListPreviousListBox goes with
   LadderListPreviousElement, and ListListBox with LadderListElement. Code that switches between
   them has to deal with both containers, or the two lists can end up shown together or both
   hidden. */
#define ELEMENTS(USED, SPARE)                                           \
  USED(IElement, RootElement)                                           \
  SPARE(IElement, PvpLadderElement)                                     \
  SPARE(IElement, LeftElement)                                          \
  USED(IElement, LadderListPreviousElement)                             \
  USED(IListBox, ListPreviousListBox)                                   \
  SPARE(ISpriteImage, ListPreviousImage)                                \
  SPARE(IElement, GrdListPreviousElement)                               \
  USED(IElement, LadderListElement)                                     \
  USED(IListBox, ListListBox)                                           \
  SPARE(ISpriteImage, ListImage)                                        \
  SPARE(IElement, GrdListElement)                                       \
  SPARE(ISpriteImage, NavGradImage)                                     \
  SPARE(ISpriteImage, NavGradTopImage)                                  \
  USED(IElement, ErrorElement)                                          \
  SPARE(ISpriteImage, ErrorGlowImage)                                   \
  USED(ILabel, ErrorTextLabel)                                          \
  SPARE(ISpriteImage, ScrollbarImage)                                   \
  SPARE(IElement, SlidingAreaElement)                                   \
  SPARE(ISpriteImage, HandleImage)                                      \
  SPARE(IElement, GrdLeaderboardButtonsElement)                         \
  USED(ITemplate<BtnTemplateTabBottomElements>, BtnLastWeekTemplate)    \
  SPARE(ISpriteImage, ButtonDividerImage)                               \
  USED(ITemplate<BtnTemplateTabBottomElements>, BtnCurrentWeekTemplate) \
  SPARE(IElement, RightElement)                                         \
  SPARE(ISpriteImage, RightRightBgImage)                                \
  SPARE(IElement, TopTierRewardElement)                                 \
  SPARE(IElement, NameElement)                                          \
  SPARE(ISpriteImage, TitleBgImage)                                     \
  SPARE(ISpriteImage, DividerTopImage)                                  \
  SPARE(ISpriteImage, DividerTopGlowImage)                              \
  USED(ILabel, RewardsLabelLabel)                                       \
  USED(ILabel, TimerLabel)                                              \
  SPARE(ISpriteImage, DividerBotImage)                                  \
  SPARE(ISpriteImage, DividerBotGlowImage)                              \
  USED(IListBox, TopTierRewardItemsListBox)                             \
  SPARE(ISpriteImage, TopTierRewardItemsImage)                          \
  SPARE(IElement, GrdTopTierRewardItemsElement)                         \
  SPARE(IElement, CurrentTierRewardElement)                             \
  SPARE(ISpriteImage, RightCurrentTierRewardRightBgImage)               \
  USED(ILabel, RankTitleLabel)                                          \
  USED(IListBox, RewardItemsListBox)                                    \
  SPARE(ISpriteImage, RewardItemsImage)                                 \
  SPARE(IElement, GrdRewardItemsElement)                                \
  SPARE(IElement, GrdButtonsElement)                                    \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnViewAllRewardsTemplate)
/* BtnLastWeekTemplate and BtnCurrentWeekTemplate share one template type, so a single helper can
   serve both, but passing them in the wrong order would still compile. The reward lists carry the
   same risk: TopTierRewardItemsListBox and RewardItemsListBox are both IListBox, and only the
   second stands next to RankTitleLabel in the list. */
VANTOR_BINDING(PvpLadderElements, "ui_pvp_ladder", ELEMENTS)
#undef ELEMENTS
