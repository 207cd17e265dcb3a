/*
 * Declares a store binding for a datatape pack, with two kinds of nested template: the purchase
 * button and a character datatape. The item image, the item, description and restock labels and a
 * timer are USED, while the background and stroke images are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_purchase_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"

/* Two slots have the same purchase button type, but ButtonTemplate is USED and
   ButtonRestockTemplate is SPARE. RestockLabel is USED here although the double, small and tall
   store cards list it as SPARE. ItemImage is USED without ItemButton; the tall card marks both
   USED. */
#define ELEMENTS(USED, SPARE)                                          \
  USED(IElement, RootElement)                                          \
  SPARE(IElement, StoreDatatapePackElement)                            \
  SPARE(ISpriteImage, StoreDatatapePackBgImage)                        \
  SPARE(ISpriteImage, StoreDatatapePackBgBgImage)                      \
  SPARE(ISpriteImage, BgStrokeImage)                                   \
  SPARE(IElement, TextElement)                                         \
  SPARE(ISpriteImage, NamePlateBgImage)                                \
  USED(ILabel, ItemLabel)                                              \
  SPARE(IElement, ButtonsElement)                                      \
  USED(ITemplate<BtnTemplatePurchaseElements>, ButtonTemplate)         \
  SPARE(ITemplate<BtnTemplatePurchaseElements>, ButtonRestockTemplate) \
  SPARE(IButton, ItemButton)                                           \
  USED(ITemplate<TemplateCharacterDatatapeElements>, DatatapeTemplate) \
  USED(ISpriteImage, ItemImage)                                        \
  USED(ILabel, RestockLabel)                                           \
  SPARE(IElement, DescriptionGroupElement)                             \
  SPARE(ILabel, CharNameLabel)                                         \
  USED(ILabel, DescriptionLabel)                                       \
  USED(IElement, TimerElement)                                         \
  SPARE(ISpriteImage, TimerBgImage)                                    \
  USED(ILabel, TimerLabel)
VANTOR_BINDING(TemplateStoreDatatapePackElements, "ui_template_store_datatape_pack", ELEMENTS)
#undef ELEMENTS
