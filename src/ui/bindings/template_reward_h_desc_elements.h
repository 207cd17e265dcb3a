/*
 * Binds the name "ui_template_reward_h_desc" to a typed list of elements, in which a nested reward
 * template brings its own TemplateRewardElements and two labels stand beside it.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_reward_elements.h"

/* Both parameters are macros: the expansion applies one of them to each pair of type and name, so
   an entry changes its marking by swapping USED and SPARE. */
#define ELEMENTS(USED, SPARE)                             \
  USED(IElement, RootElement)                             \
  SPARE(IElement, UiDivRewardHDescElement)                \
  SPARE(IButton, RewardButton)                            \
  USED(ITemplate<TemplateRewardElements>, RewardTemplate) \
  SPARE(IButton, RewardTextButton)                        \
  USED(ILabel, RewardLabelLabel)                          \
  USED(ILabel, RewardCountLabel)
VANTOR_BINDING(TemplateRewardHDescElements, "ui_template_reward_h_desc", ELEMENTS)
#undef ELEMENTS
