#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"

#define ELEMENTS(USED, SPARE)                                                    \
  USED(IElement, RootElement)                                                    \
  SPARE(IElement, DialogSmallElement)                                            \
  SPARE(IElement, TextElement)                                                   \
  USED(ILabel, BodyLabel)                                                        \
  USED(ILabel, TimerLabel)                                                       \
  SPARE(IElement, BtnsElement)                                                   \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnSecondaryTemplate)              \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnPrimaryTemplate)                \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnSecondaryIconTemplate) \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnPrimaryIconTemplate)
VANTOR_BINDING(DialogSmallElements, "ui_dialog_small", ELEMENTS)
#undef ELEMENTS
