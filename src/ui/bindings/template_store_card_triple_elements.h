/*
 * Declares a binding that holds three separately named slots of one type,
 * TemplateStoreCardSmallElements, so an edit to the small card's list reaches all three.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_store_card_small_elements.h"

#define ELEMENTS(USED, SPARE)                                     \
  USED(IElement, RootElement)                                     \
  SPARE(ITemplate<TemplateStoreCardSmallElements>, Card1Template) \
  SPARE(ITemplate<TemplateStoreCardSmallElements>, Card2Template) \
  SPARE(ITemplate<TemplateStoreCardSmallElements>, Card3Template)
VANTOR_BINDING(TemplateStoreCardTripleElements, "ui_template_store_card_triple", ELEMENTS)
#undef ELEMENTS
