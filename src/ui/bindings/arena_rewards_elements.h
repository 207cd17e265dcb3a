/*
 * Binds the `ui_arena_rewards` layout to `ArenaRewardsElements`, with the labels, the reward list
 * box and the confirm button as `USED` rows beside the root, and the decoration as `SPARE`.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

/* `RankTitleLabel` and `RankLabel` are separate rows, so the caption and the rank can be set
   independently of each other. */
#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(IElement, ArenaRewardsElement)       \
  SPARE(IElement, BgElement)                 \
  SPARE(ISpriteImage, BgImage)               \
  SPARE(ISpriteImage, BgGroundImage)         \
  SPARE(IElement, TitleElement)              \
  SPARE(ISpriteImage, TitleBgImage)          \
  USED(ILabel, TitleRewardLabel)             \
  SPARE(ISpriteImage, TitleLineTopImage)     \
  SPARE(ISpriteImage, TitleLineTopGlowImage) \
  SPARE(ISpriteImage, TitleLineBotImage)     \
  SPARE(ISpriteImage, TitleLineBotGlowImage) \
  SPARE(IElement, RankElement)               \
  USED(ILabel, RankTitleLabel)               \
  USED(ILabel, RankLabel)                    \
  SPARE(IElement, RewardsElement)            \
  SPARE(ISpriteImage, RewardsImage)          \
  USED(IListBox, HlgRewardsListBox)          \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnConfirmTemplate)
VANTOR_BINDING(ArenaRewardsElements, "ui_arena_rewards", ELEMENTS)
#undef ELEMENTS
