/*
 * Declares CharacterCountdownElements, a screen with a character portrait, a description and three
 * separate number labels. The list goes to VANTOR_BINDING along with the type name and the string
 * "ui_character_countdown".
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_character_portrait_elements.h"

/* The count is spread over three USED labels, Number3Label, Number2Label and Number1Label, rather
   than one label whose text changes. CountLabel is a different entry and is SPARE, so it is not a
   substitute for them. */
#define ELEMENTS(USED, SPARE)                                          \
  USED(IElement, RootElement)                                          \
  USED(IElement, CountdownElement)                                     \
  SPARE(IElement, TopElement)                                          \
  SPARE(ISpriteImage, Scrim2Image)                                     \
  USED(ITemplate<TemplateCharacterPortraitElements>, PortraitTemplate) \
  SPARE(ISpriteImage, ScrimImage)                                      \
  USED(ILabel, DescriptionLabel)                                       \
  SPARE(ILabel, CountLabel)                                            \
  SPARE(ISpriteImage, LineTopImage)                                    \
  SPARE(ISpriteImage, LineBottomImage)                                 \
  SPARE(ISpriteImage, LineglowTopImage)                                \
  SPARE(ISpriteImage, LineglowBottomImage)                             \
  USED(ILabel, Number3Label)                                           \
  USED(ILabel, Number2Label)                                           \
  USED(ILabel, Number1Label)
VANTOR_BINDING(CharacterCountdownElements, "ui_character_countdown", ELEMENTS)
#undef ELEMENTS
