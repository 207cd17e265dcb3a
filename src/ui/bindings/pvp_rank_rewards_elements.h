/*
 * Names the elements of the PVP rank rewards UI in one macro list and hands the list to
 * VANTOR_BINDING to declare PvpRankRewardsElements.
 */
#pragma once

#include "ui/bindings/binding.h"

/* Each row calls one of the two macros received as parameters with an interface type and an
   element name, so the user of the list decides what a row turns into. Here the root and the list
   box take USED; the other eleven rows, scrollbar parts and gradients among them, take SPARE. */
#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  SPARE(IElement, PvpLadderElement)        \
  SPARE(ISpriteImage, RightBgImage)        \
  SPARE(IElement, RewardListElement)       \
  SPARE(ISpriteImage, ScrollbarImage)      \
  SPARE(IElement, SlidingAreaElement)      \
  SPARE(ISpriteImage, HandleImage)         \
  USED(IListBox, ListListBox)              \
  SPARE(ISpriteImage, ListImage)           \
  SPARE(IElement, GrdListElement)          \
  SPARE(ISpriteImage, ScrollGradientImage) \
  SPARE(ISpriteImage, GradLeftImage)       \
  SPARE(ISpriteImage, GradRightImage)
/* ELEMENTS is passed without parentheses, so it is not expanded as an argument but only where the
   binding macro applies it. It must therefore still be defined on this line. */
VANTOR_BINDING(PvpRankRewardsElements, "ui_pvp_rank_rewards", ELEMENTS)
#undef ELEMENTS
