#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_tab_elements.h"

#define ELEMENTS(USED, SPARE)                               \
  USED(IElement, RootElement)                               \
  SPARE(IElement, BgElement)                                \
  SPARE(ISpriteImage, BgImage)                              \
  SPARE(ISpriteImage, BgGroundImage)                        \
  USED(IElement, TitleElement)                              \
  SPARE(ISpriteImage, TitleBgImage)                         \
  USED(ILabel, TitleRewardLabel)                            \
  SPARE(ISpriteImage, TitleLineTopImage)                    \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                \
  SPARE(ISpriteImage, TitleLineBotImage)                    \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                \
  SPARE(ISpriteImage, PanelImage)                           \
  SPARE(ISpriteImage, PanelDarkenImage)                     \
  SPARE(ISpriteImage, TabsImage)                            \
  SPARE(ISpriteImage, NavPanelImage)                        \
  SPARE(ISpriteImage, NavGradImage)                         \
  SPARE(ISpriteImage, DividerImage)                         \
  SPARE(IElement, GrdTabsElement)                           \
  USED(ITemplate<TemplateTabElements>, BtnSevenDayTemplate) \
  USED(ITemplate<TemplateTabElements>, BtnMonthTemplate)    \
  SPARE(ISpriteImage, TabStrokeImage)                       \
  USED(ILabel, DescriptionLabel)                            \
  USED(IListBox, RewardsMonthListBox)                       \
  SPARE(IElement, RewardsMonthElement)                      \
  SPARE(IElement, GrdRewardsMonthElement)                   \
  USED(IListBox, RewardsDayListBox)                         \
  SPARE(IElement, RewardsDayElement)                        \
  SPARE(IElement, GrdRewardsDayElement)                     \
  USED(IListBox, RewardsDayBotListBox)                      \
  SPARE(IElement, RewardsDayBotElement)                     \
  SPARE(IElement, GrdRewardsDayBotElement)
VANTOR_BINDING(LoginRewardCalendarElements, "ui_login_reward_calendar", ELEMENTS)
#undef ELEMENTS
