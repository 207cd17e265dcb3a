#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  USED(IElement, RewardCardElement)         \
  USED(IButton, RewardCardButton)           \
  SPARE(ISpriteImage, BgDarkenImage)        \
  SPARE(IElement, RewardBgElement)          \
  USED(ISpriteImage, RewardTopBgImage)      \
  SPARE(ISpriteImage, RewardBgImage)        \
  SPARE(IElement, PanelGradientElement)     \
  SPARE(ISpriteImage, MaskImage)            \
  SPARE(ISpriteImage, PanelGradient1Image)  \
  SPARE(ISpriteImage, PanelGradient2Image)  \
  SPARE(IElement, RewardInfoElement)        \
  SPARE(ISpriteImage, RewardBurstImage)     \
  SPARE(ISpriteImage, RewardCoverImage)     \
  USED(ILabel, RewardTitleLabel)            \
  SPARE(IElement, RewardItemElement)        \
  USED(ILabel, RewardItemLabel)             \
  USED(ILabel, RewardItemLine2Label)        \
  USED(ILabel, RewardItemCountLabel)        \
  SPARE(IElement, RewardandmeterElement)    \
  SPARE(IElement, RewardsElement)           \
  USED(ISpriteImage, RewardItemImage)       \
  USED(IElement, RewardSquadElement)        \
  USED(IElement, RewardDatatapeElement)     \
  USED(ISpriteImage, ReadyImage)            \
  USED(ILabel, ReadyLabel)                  \
  USED(IElement, MeterElement)              \
  USED(ILabel, MaxRankLabel)                \
  SPARE(ISpriteImage, CardStrokeImage)      \
  SPARE(IElement, CardStrokeGlowElement)    \
  SPARE(ISpriteImage, CardStrokeGlowImage)  \
  SPARE(ISpriteImage, CardStrokeGlow2Image) \
  USED(IElement, VfxUnlockElement)          \
  USED(IElement, MilestoneElement)          \
  SPARE(ISpriteImage, MilestoneBgImage)     \
  USED(ILabel, MilestoneRewardLabel)
VANTOR_BINDING(TemplateRewardCardElements, "ui_template_reward_card", ELEMENTS)
#undef ELEMENTS
