#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  SPARE(IElement, PvpRewardListitemElement)      \
  SPARE(IElement, TierTitleBgElement)            \
  SPARE(ISpriteImage, TierTitleBgImage)          \
  SPARE(ISpriteImage, TierTitleBgGradient2Image) \
  USED(IElement, CurrentElement)                 \
  SPARE(ISpriteImage, TierTitleBgGradientImage)  \
  SPARE(ISpriteImage, TierTitleBgCurrentImage)   \
  SPARE(IElement, TierTitleElement)              \
  USED(ILabel, RewardLabelLabel)                 \
  USED(IListBox, RewardListListBox)              \
  SPARE(ISpriteImage, RewardListImage)           \
  SPARE(IElement, GrdRewardListElement)
VANTOR_BINDING(TemplatePvpRewardListItemElements, "ui_template_pvp_reward_listItem", ELEMENTS)
#undef ELEMENTS
