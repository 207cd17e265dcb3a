#pragma once

#include "ui/bindings/binding.h"

// Shared by the effects in the alliance's panel and in the info about a crate.
#define ELEMENTS(USED, SPARE)                     \
  USED(IElement, RootElement)                     \
  USED(IElement, TemplateAllianceCrateVfxElement) \
  SPARE(IElement, VfxAllianceCrateElement)        \
  SPARE(IElement, VfxBackElement)                 \
  SPARE(IElement, CoreElement)                    \
  SPARE(IElement, RaysHeroicElement)              \
  SPARE(IElement, RaysLegendaryElement)           \
  SPARE(IElement, RaysUltimateElement)            \
  SPARE(IElement, PixiesHeroicElement)            \
  SPARE(IElement, PixiesLegendaryElement)         \
  SPARE(IElement, PixiesUltimateElement)          \
  SPARE(IButton, CrateButton)                     \
  SPARE(IButton, CrateRimlightButton)             \
  SPARE(IElement, VfxFrontElement)                \
  SPARE(IElement, BloomMainElement)               \
  SPARE(IElement, LensFlareTopHorElement)         \
  SPARE(IElement, LensFlareTopVertElement)        \
  SPARE(IElement, LensFlareTopRaysElement)        \
  SPARE(IElement, LensFlareMidHorElement)         \
  SPARE(IElement, LensFlareMidVertElement)        \
  SPARE(IElement, LensFlareMidRaysElement)        \
  SPARE(IElement, LensFlareBotHorElement)         \
  SPARE(IElement, LensFlareBotVertElement)        \
  SPARE(IElement, LensFlareBotRaysElement)
VANTOR_BINDING(TemplateAllianceCrateVfxNegElements, "ui_template_alliance_crate_vfx_neg", ELEMENTS)
VANTOR_BINDING(TemplateAllianceCrateVfxPosElements, "ui_template_alliance_crate_vfx_pos", ELEMENTS)
#undef ELEMENTS
