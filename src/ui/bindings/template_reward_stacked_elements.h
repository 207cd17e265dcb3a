/*
 * Declares a small reward binding without nested templates, with one image and one count label
 * USED.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)         \
  USED(IElement, RootElement)         \
  SPARE(IElement, RewardElement)      \
  USED(ISpriteImage, RewardItemImage) \
  USED(ILabel, RewardItemCountLabel)
VANTOR_BINDING(TemplateRewardStackedElements, "ui_template_reward_stacked", ELEMENTS)
#undef ELEMENTS
