#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_character_datatape_elements.h"

#define ELEMENTS(USED, SPARE)                                                \
  USED(ISpriteImage, RootImage)                                              \
  USED(IButton, MilestoneButton)                                             \
  SPARE(IElement, MilestoneIncompleteElement)                                \
  SPARE(ISpriteImage, MilestoneIncompleteImage)                              \
  USED(ISpriteImage, RewardImage)                                            \
  USED(ITemplate<TemplateCharacterDatatapeElements>, RewardDatatapeTemplate) \
  USED(IElement, MilestoneCompleteElement)                                   \
  SPARE(ISpriteImage, MilestoneCompleteImage)                                \
  SPARE(ISpriteImage, CheckImage)                                            \
  USED(ILabel, PointsRemainingLabel)                                         \
  USED(ILabel, ItemAmountLabel)
VANTOR_BINDING(TemplateMilestoneElements, "ui_template_milestone", ELEMENTS)
#undef ELEMENTS
