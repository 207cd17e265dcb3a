/*
 * Declares a squad row binding that embeds a squad card, so the card's header comes first to make
 * the ITemplate argument known.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_squad_card_elements.h"

/* SquadSelectedImage and SquadLockedImage are the USED entries; the shorter SelectedImage and
   LockedImage are SPARE and easy to confuse with them. */
#define ELEMENTS(USED, SPARE)                               \
  USED(IElement, RootElement)                               \
  USED(IButton, TemplateSquadRowButton)                     \
  USED(ITemplate<TemplateSquadCardElements>, SquadTemplate) \
  USED(IElement, SquadInfoElement)                          \
  USED(ILabel, SquadNameLabel)                              \
  USED(ILabel, SquadDescriptionLabel)                       \
  USED(ISpriteImage, SquadSelectedImage)                    \
  SPARE(ISpriteImage, SelectedImage)                        \
  USED(ISpriteImage, SquadLockedImage)                      \
  SPARE(ISpriteImage, LockedImage)
VANTOR_BINDING(TemplateSquadRowElements, "ui_template_squad_row", ELEMENTS)
#undef ELEMENTS
