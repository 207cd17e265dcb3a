/*
 * Declares a reward binding whose nested template is a character datatape rather than a reward,
 * which is why it includes that header.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_character_datatape_elements.h"

/* Of the two sprite images, RewardImage is USED and RewardItemsImage is SPARE. */
#define ELEMENTS(USED, SPARE)                                                \
  USED(IElement, RootElement)                                                \
  SPARE(IElement, RewardElement)                                             \
  SPARE(ISpriteImage, RewardItemsImage)                                      \
  USED(ISpriteImage, RewardImage)                                            \
  USED(ITemplate<TemplateCharacterDatatapeElements>, RewardDatatapeTemplate) \
  USED(ILabel, RewardLabel)
VANTOR_BINDING(TemplateRewardHorizontalElements, "ui_template_reward_horizontal", ELEMENTS)
#undef ELEMENTS
