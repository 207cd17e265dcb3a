/*
 * Declares the binding for the rate-this-game prompt, whose two answer buttons reuse the shared
 * primary button binding instead of listing their own parts.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

/* The no and yes rows have the same template type, so the compiler cannot notice if code swaps
   them; only the names tell them apart. */
#define ELEMENTS(USED, SPARE)                                \
  USED(IElement, RootElement)                                \
  SPARE(IElement, UiElement)                                 \
  SPARE(ISpriteImage, UiCharImage)                           \
  SPARE(ISpriteImage, UiCharCharImage)                       \
  SPARE(IElement, ButtonsElement)                            \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnNoTemplate) \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnYesTemplate)
VANTOR_BINDING(RateThisGameElements, "ui_rate_this_game", ELEMENTS)
#undef ELEMENTS
