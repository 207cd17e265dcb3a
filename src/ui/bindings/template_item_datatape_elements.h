#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"

#define ELEMENTS(USED, SPARE)                                          \
  USED(ISpriteImage, RootImage)                                        \
  SPARE(ISpriteImage, BgImage)                                         \
  USED(ITemplate<TemplateCharacterDatatapeElements>, DatatapeTemplate) \
  USED(ISpriteImage, ItemInfoImage)                                    \
  SPARE(ILabel, RestockLabel)                                          \
  USED(ILabel, NameLabel)                                              \
  USED(ILabel, DescriptionLabel)                                       \
  SPARE(IElement, ButtonsElement)                                      \
  USED(ITemplate<BtnTemplatePurchaseElements>, ButtonTemplate)         \
  SPARE(ITemplate<BtnTemplatePurchaseElements>, ButtonRestockTemplate) \
  USED(IElement, SoldElement)                                          \
  USED(ILabel, SoldLabel)
VANTOR_BINDING(TemplateItemDatatapeElements, "ui_template_item_datatape", ELEMENTS)
#undef ELEMENTS
