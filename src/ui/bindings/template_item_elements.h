#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_character_datatape_elements.h"

#define ELEMENTS(USED, SPARE)                                              \
  USED(ISpriteImage, RootImage)                                            \
  SPARE(ISpriteImage, ContainerImage)                                      \
  SPARE(IButton, ItemButton)                                               \
  SPARE(ISpriteImage, RootItemImage)                                       \
  USED(ISpriteImage, RootItemItemImage)                                    \
  USED(ITemplate<TemplateCharacterDatatapeElements>, ItemDataTapeTemplate) \
  USED(ILabel, AmountLabel)                                                \
  SPARE(ISpriteImage, RootCollectedImage)                                  \
  SPARE(ISpriteImage, RootCollectedCollectedImage)
VANTOR_BINDING(TemplateItemElements, "ui_template_item", ELEMENTS)
#undef ELEMENTS
