/*
 * Declares ConfirmElements from a root, a SPARE container and one USED primary button template,
 * with no message label.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)     \
  USED(IElement, RootElement)     \
  SPARE(IElement, ConfirmElement) \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnConfirmTemplate)
VANTOR_BINDING(ConfirmElements, "ui_confirm", ELEMENTS)
#undef ELEMENTS
