#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  USED(IButton, RewardItemButton)            \
  SPARE(IElement, ItemElement)               \
  SPARE(ISpriteImage, RewardCellBgImage)     \
  SPARE(ISpriteImage, RewardCellFooterImage) \
  USED(ISpriteImage, RewardItemImage)        \
  USED(ILabel, DayLabel)                     \
  USED(ILabel, AmountLabel)                  \
  USED(IElement, HighlightElement)           \
  SPARE(ISpriteImage, RewardCellGlowImage)   \
  USED(ISpriteImage, CollectedImage)         \
  SPARE(ISpriteImage, CheckImage)            \
  USED(ISpriteImage, MissedImage)
VANTOR_BINDING(TemplateLoginRewardCalendarItemElements, "ui_template_login_reward_calendar_item",
               ELEMENTS)
#undef ELEMENTS
