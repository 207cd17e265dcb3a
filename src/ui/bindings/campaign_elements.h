/*
 * Binds the `ui_campaign` layout, a screen with instructions and a list of adventures.
 */
#pragma once

#include "ui/bindings/binding.h"

/* Of the 14 entries, only the root, `InstructionsLabel` (index 7) and `AdventuresListBox` (index
   8) are used. The backgrounds and the scrollbar parts are spare, so code should go through the
   list box. */
#define ELEMENTS(USED, SPARE)                     \
  USED(IElement, RootElement)                     \
  SPARE(IElement, UiElement)                      \
  SPARE(IElement, BgElement)                      \
  SPARE(ISpriteImage, BgImage)                    \
  SPARE(ISpriteImage, BgGroundImage)              \
  SPARE(IElement, InstructionsElement)            \
  SPARE(ISpriteImage, InstructionsBgImage)        \
  USED(ILabel, InstructionsLabel)                 \
  USED(IListBox, AdventuresListBox)               \
  SPARE(ISpriteImage, AdventureCardViewportImage) \
  SPARE(IElement, GrdAdventuresElement)           \
  SPARE(ISpriteImage, ScrollbarImage)             \
  SPARE(IElement, SlidingAreaElement)             \
  SPARE(ISpriteImage, HandleImage)
VANTOR_BINDING(CampaignElements, "ui_campaign", ELEMENTS)
#undef ELEMENTS
