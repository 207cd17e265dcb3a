#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)            \
  USED(IElement, RootElement)            \
  USED(IElement, TemplateMissionElement) \
  USED(IButton, MissionButton)           \
  SPARE(ISpriteImage, BgImage)           \
  SPARE(ISpriteImage, BgStrokeImage)     \
  SPARE(IElement, TitleElement)          \
  SPARE(ISpriteImage, TitleBgImage)      \
  USED(ILabel, MissionNumberLabel)       \
  USED(ILabel, TitleLabel)               \
  SPARE(IElement, EnemiesElement)        \
  USED(IListBox, SrcEnemiesListBox)      \
  SPARE(IElement, ModesElement)          \
  SPARE(IElement, GrdModesElement)       \
  SPARE(IElement, ModeNormalElement)     \
  USED(ILabel, MissionNormalLabel)       \
  SPARE(IElement, GrdStarsNormalElement) \
  SPARE(ISpriteImage, NormalStar1Image)  \
  SPARE(ISpriteImage, NormalStar2Image)  \
  SPARE(ISpriteImage, NormalStar3Image)  \
  SPARE(ISpriteImage, LockedNormalImage) \
  SPARE(IElement, ModeHardElement)       \
  USED(ILabel, MissionHardLabel)         \
  SPARE(IElement, GrdStarsHardElement)   \
  SPARE(ISpriteImage, NormalHard1Image)  \
  SPARE(ISpriteImage, NormalHard2Image)  \
  SPARE(ISpriteImage, NormalHard3Image)  \
  SPARE(ISpriteImage, LockedHardImage)
VANTOR_BINDING(TemplateMissionElements, "ui_template_mission", ELEMENTS)
#undef ELEMENTS
