/*
 * Lists the elements of "ui_popup_confirm_small" for PopupConfirmSmallElements: one text label and
 * a cancel and confirm pair of button templates.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"

/* The two buttons have different element types, secondary for cancel and primary for confirm, so
   code written for one template type does not take the other unless it is generic. */
#define ELEMENTS(USED, SPARE)                                         \
  USED(IElement, RootElement)                                         \
  USED(ILabel, TextLabel)                                             \
  SPARE(IElement, ConfirmSmallElement)                                \
  SPARE(IElement, ButtonsElement)                                     \
  USED(ITemplate<BtnTemplateSecondaryElements>, ButtonCancelTemplate) \
  USED(ITemplate<BtnTemplatePrimaryElements>, ButtonConfirmTemplate)
/* ConfirmSmallElement and ButtonsElement are SPARE, which leaves RootElement as the one plain
   IElement under USED. */
VANTOR_BINDING(PopupConfirmSmallElements, "ui_popup_confirm_small", ELEMENTS)
#undef ELEMENTS
