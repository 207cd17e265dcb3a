/*
 * Declares a storecard effect binding with its root USED and its core and pixies elements SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)  \
  USED(IElement, RootElement)  \
  SPARE(IElement, CoreElement) \
  SPARE(IElement, PixiesElement)
VANTOR_BINDING(TemplateVfxStorecardCurrHardElements, "ui_template_vfx_storecard_curr_hard",
               ELEMENTS)
#undef ELEMENTS
