/*
 * Declares a storecard effect binding in which the root is USED and two parts are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)  \
  USED(IElement, RootElement)  \
  SPARE(IElement, CoreElement) \
  SPARE(IElement, PixiesElement)
VANTOR_BINDING(TemplateVfxStorecardCrateMediumElements, "ui_template_vfx_storecard_crate_medium",
               ELEMENTS)
#undef ELEMENTS
