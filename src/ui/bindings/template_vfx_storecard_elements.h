/*
 * Gives one short element list to five effect bindings, which differ by type name and by the
 * string passed with it. The list has to stay defined until the last of them, so the #undef comes
 * after the whole group.
 */
#pragma once

#include "ui/bindings/binding.h"

// Shared by the effects on several kinds of cards.
#define ELEMENTS(USED, SPARE)  \
  USED(IElement, RootElement)  \
  SPARE(IElement, CoreElement) \
  SPARE(IElement, PixiesElement)
VANTOR_BINDING(TemplateVfxStorecardCrateLargeElements, "ui_template_vfx_storecard_crate_large",
               ELEMENTS)
VANTOR_BINDING(TemplateVfxStorecardCrateMediumElements, "ui_template_vfx_storecard_crate_medium",
               ELEMENTS)
VANTOR_BINDING(TemplateVfxStorecardCrateSmallElements, "ui_template_vfx_storecard_crate_small",
               ELEMENTS)
VANTOR_BINDING(TemplateVfxStorecardCurrHardElements, "ui_template_vfx_storecard_curr_hard",
               ELEMENTS)
VANTOR_BINDING(TemplateVfxStorecardCurrSoftElements, "ui_template_vfx_storecard_curr_soft",
               ELEMENTS)
#undef ELEMENTS
