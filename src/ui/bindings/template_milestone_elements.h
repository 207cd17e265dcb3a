#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                   \
  USED(ISpriteImage, RootImage)                 \
  USED(IButton, MilestoneButton)                \
  SPARE(IElement, MilestoneIncompleteElement)   \
  SPARE(ISpriteImage, MilestoneIncompleteImage) \
  USED(ISpriteImage, RewardImage)               \
  USED(IElement, MilestoneCompleteElement)      \
  SPARE(ISpriteImage, MilestoneCompleteImage)   \
  SPARE(ISpriteImage, CheckImage)               \
  USED(ILabel, PointsRemainingLabel)            \
  USED(ILabel, ItemAmountLabel)
VANTOR_BINDING(TemplateMilestoneElements, "ui_template_milestone", ELEMENTS)
#undef ELEMENTS
