#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_character_datatape_elements.h"

#define ELEMENTS(USED, SPARE)                                                \
  USED(IElement, RootElement)                                                \
  SPARE(IButton, RewardButton)                                               \
  SPARE(ISpriteImage, RewardBgImage)                                         \
  USED(IElement, RewardInfoElement)                                          \
  USED(ITemplate<TemplateCharacterDatatapeElements>, RewardDatatapeTemplate) \
  USED(ISpriteImage, RewardItemImage)                                        \
  USED(ILabel, RewardItemCountLabel)
VANTOR_BINDING(TemplateRewardElements, "ui_template_reward", ELEMENTS)
#undef ELEMENTS
