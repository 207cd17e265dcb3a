/*
 * Lists the elements of "ui_pvp_backdrop" for PvpBackdropElements, where RootElement is the single
 * USED entry.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The four buttons and three labels are SPARE. BackgroundButton is the button with no matching
   label; the other three each have one whose name starts with Root. */
#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  SPARE(IButton, BackgroundButton)      \
  SPARE(IButton, HealthBarButton)       \
  SPARE(ILabel, RootHealthBarTextLabel) \
  SPARE(IButton, ScoreBarButton)        \
  SPARE(ILabel, RootScoreBarTextLabel)  \
  SPARE(IButton, CharactersButton)      \
  SPARE(ILabel, RootCharactersTextLabel)
/* Code that needs one of the bars or its label must first move that entry to USED, which alters
   the macro it goes through but not its name. */
VANTOR_BINDING(PvpBackdropElements, "ui_pvp_backdrop", ELEMENTS)
#undef ELEMENTS
