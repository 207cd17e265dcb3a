/*
 * Ties the string "ui_mission_intro" to the name MissionIntroElements through a macro list of
 * (type, name) pairs, which is handed to VANTOR_BINDING and then undefined.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

/* USED and SPARE are parameters, so whatever expands the list supplies both macros. Moving an
   entry from one to the other changes which macro receives it, while its type and name stay the
   same. */
#define ELEMENTS(USED, SPARE)                                      \
  USED(IElement, RootElement)                                      \
  USED(IElement, MissionIntroElement)                              \
  SPARE(IElement, BottomElement)                                   \
  SPARE(ISpriteImage, MissionIntroBottomBottomImage)               \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate) \
  SPARE(IElement, TopElement)                                      \
  SPARE(ISpriteImage, MissionIntroTopBottomImage)                  \
  USED(ILabel, DescriptionLabel)
/* ELEMENTS has no parentheses here, so the preprocessor passes it on as a bare name instead of
   expanding it. The #undef must stay below this line, and it frees the name for the next bindings
   header included in the same source file. */
VANTOR_BINDING(MissionIntroElements, "ui_mission_intro", ELEMENTS)
#undef ELEMENTS
