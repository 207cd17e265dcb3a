/*
 * Lists the elements of "ui_pvp_milestone_reward" for PvpMilestoneRewardElements, built around
 * five numbered steps. Each step has a milestone template and a wins label under USED, and a Tri
 * image and a wins element under SPARE. A progress image, a rewards list box and several
 * unnumbered labels complete the USED side.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_milestone_elements.h"

/* The numbered entries are separate names and not an array, so code must pair them by number
   itself: step 3 uses Milestone3Template with Wins3Label. A sixth step would need its own template
   and label entries here as well as changes in the code that pairs them. ProgressImage is a SPARE
   ISpriteImage; the progress value belongs to MtrProgressImage, the one IProgressImage in the
   list. */
#define ELEMENTS(USED, SPARE)                                    \
  USED(IElement, RootElement)                                    \
  SPARE(IElement, PvpMilestoneRewardElement)                     \
  SPARE(ISpriteImage, BgImage)                                   \
  SPARE(IElement, NextRewardsGroupElement)                       \
  USED(ILabel, WinsTotalLabel)                                   \
  USED(ILabel, PointsRemainingLabel)                             \
  SPARE(ISpriteImage, ProgressImage)                             \
  SPARE(ISpriteImage, ProgressBackImage)                         \
  USED(IProgressImage, MtrProgressImage)                         \
  USED(IListBox, RewardsListBox)                                 \
  SPARE(IElement, RewardsElement)                                \
  SPARE(IElement, GrdRewardsElement)                             \
  SPARE(IElement, SpacerElement)                                 \
  USED(ITemplate<TemplateMilestoneElements>, Milestone1Template) \
  SPARE(ISpriteImage, Tri1Image)                                 \
  USED(ITemplate<TemplateMilestoneElements>, Milestone2Template) \
  SPARE(ISpriteImage, Tri2Image)                                 \
  USED(ITemplate<TemplateMilestoneElements>, Milestone3Template) \
  SPARE(ISpriteImage, Tri3Image)                                 \
  USED(ITemplate<TemplateMilestoneElements>, Milestone4Template) \
  SPARE(ISpriteImage, Tri4Image)                                 \
  USED(ITemplate<TemplateMilestoneElements>, Milestone5Template) \
  SPARE(ISpriteImage, Tri5Image)                                 \
  SPARE(IElement, GrdWinLabelsElement)                           \
  USED(ILabel, WinsLabel)                                        \
  SPARE(IElement, Wins1Element)                                  \
  USED(ILabel, Wins1Label)                                       \
  SPARE(IElement, Wins2Element)                                  \
  USED(ILabel, Wins2Label)                                       \
  SPARE(IElement, Wins3Element)                                  \
  USED(ILabel, Wins3Label)                                       \
  SPARE(IElement, Wins4Element)                                  \
  USED(ILabel, Wins4Label)                                       \
  SPARE(IElement, Wins5Element)                                  \
  USED(ILabel, Wins5Label)                                       \
  SPARE(IElement, DescriptionElement)                            \
  USED(ILabel, DescriptionLabel)
/* WinsTotalLabel and WinsLabel carry no step number, so a loop over the five steps must leave them
   out and fill them separately. */
VANTOR_BINDING(PvpMilestoneRewardElements, "ui_pvp_milestone_reward", ELEMENTS)
#undef ELEMENTS
