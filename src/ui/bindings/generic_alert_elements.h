#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"

#define ELEMENTS(USED, SPARE)                                                    \
  USED(IElement, RootElement)                                                    \
  USED(IElement, GenericAlertElement)                                            \
  USED(ILabel, BodyLabel)                                                        \
  SPARE(IElement, BtnsElement)                                                   \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnSecondaryTemplate)              \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnPrimaryTemplate)                \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnSecondaryIconTemplate) \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnPrimaryIconTemplate)
VANTOR_BINDING(GenericAlertElements, "ui_generic_alert", ELEMENTS)
#undef ELEMENTS
