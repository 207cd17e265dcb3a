#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(IButton, RewardCardButton)           \
  SPARE(IElement, RewardBgElement)           \
  SPARE(ISpriteImage, RewardBgImage)         \
  SPARE(ISpriteImage, RewardTopBgImage)      \
  SPARE(IElement, RewardInfoElement)         \
  USED(IElement, TitleElement)               \
  USED(ILabel, CurrentDayLabel)              \
  USED(ILabel, TotalDaysLabel)               \
  USED(ISpriteImage, RewardItemImage)        \
  USED(ILabel, RewardItemLabel)              \
  USED(ILabel, RewardItemCountLabel)         \
  SPARE(IElement, ClaimedElement)            \
  SPARE(ISpriteImage, RewardTopBgLeftImage)  \
  SPARE(ISpriteImage, RewardTopBgRightImage) \
  USED(ILabel, ClaimedLabel)
VANTOR_BINDING(TemplateLoginRewardElements, "ui_template_login_reward", ELEMENTS)
#undef ELEMENTS
