#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(ISpriteImage, PopupBgImage)          \
  SPARE(ISpriteImage, BgImage)               \
  SPARE(IElement, DescriptionElement)        \
  USED(IButton, CalButton)                   \
  USED(ILabel, MapDescriptionLabel)          \
  SPARE(IElement, RewardsElement)            \
  SPARE(ISpriteImage, RewardsImage)          \
  USED(IListBox, HlgRewardsListBox)          \
  USED(IElement, TitleElement)               \
  SPARE(ISpriteImage, TitleBgImage)          \
  USED(ILabel, TitleRewardLabel)             \
  SPARE(ISpriteImage, TitleLineTopImage)     \
  SPARE(ISpriteImage, TitleLineTopGlowImage) \
  SPARE(ISpriteImage, TitleLineBotImage)     \
  SPARE(ISpriteImage, TitleLineBotGlowImage) \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnConfirmTemplate)
VANTOR_BINDING(LoginRewardsElements, "ui_login_rewards", ELEMENTS)
#undef ELEMENTS
