#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  SPARE(IElement, MilestoneRewardTooltipElement) \
  SPARE(ISpriteImage, ItemModalBgImage)          \
  USED(IListBox, RewardsListBox)                 \
  SPARE(ISpriteImage, RewardsViewportImage)      \
  SPARE(IElement, GrdRewardsElement)             \
  USED(ILabel, RewardsLabel)                     \
  USED(ILabel, DecriptionLabel)
VANTOR_BINDING(MilestoneRewardTooltipElements, "ui_milestone_reward_tooltip", ELEMENTS)
#undef ELEMENTS
