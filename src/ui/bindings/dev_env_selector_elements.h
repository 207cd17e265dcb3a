/*
 * Lists the parts of an environment picker and binds them as DevEnvSelectorElements. After a short
 * run of panel entries, the list repeats the same trio for each environment: a button, its
 * background image and its primary label. The environments are one local entry, a set of numbered
 * Dev entries and Stage01 to Stage04. RootImage is the sole USED entry, and it is an ISpriteImage,
 * unlike the IElement roots of the sibling screens.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The Dev numbers are not continuous: the list goes from Dev06 straight to Dev09 and ends at
   Dev15. Code that maps a position to an environment has to allow for that gap; counting
   LocalButton as 0, position 6 is Dev06, position 7 is Dev09 and position 14 is Stage01. The names
   in a trio do not share one prefix either: Dev09Button is bare, but its companions are
   LayoutSelectorDev09ButtonBgImage and LayoutSelectorDev09PrimaryLabel. A new environment needs
   all three entries to fit the pattern. */
#define ELEMENTS(USED, SPARE)                             \
  USED(ISpriteImage, RootImage)                           \
  SPARE(ISpriteImage, BgImage)                            \
  SPARE(ISpriteImage, PanelImage)                         \
  SPARE(ILabel, DescriptionLabel)                         \
  SPARE(IElement, SelectorElement)                        \
  SPARE(IElement, LayoutSelectorElement)                  \
  SPARE(IButton, LocalButton)                             \
  SPARE(ISpriteImage, LayoutSelectorLocalButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorLocalPrimaryLabel)          \
  SPARE(IButton, Dev01Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev01ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev01PrimaryLabel)          \
  SPARE(IButton, Dev02Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev02ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev02PrimaryLabel)          \
  SPARE(IButton, Dev03Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev03ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev03PrimaryLabel)          \
  SPARE(IButton, Dev04Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev04ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev04PrimaryLabel)          \
  SPARE(IButton, Dev05Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev05ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev05PrimaryLabel)          \
  SPARE(IButton, Dev06Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev06ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev06PrimaryLabel)          \
  SPARE(IButton, Dev09Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev09ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev09PrimaryLabel)          \
  SPARE(IButton, Dev10Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev10ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev10PrimaryLabel)          \
  SPARE(IButton, Dev11Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev11ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev11PrimaryLabel)          \
  SPARE(IButton, Dev12Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev12ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev12PrimaryLabel)          \
  SPARE(IButton, Dev13Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev13ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev13PrimaryLabel)          \
  SPARE(IButton, Dev14Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev14ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev14PrimaryLabel)          \
  SPARE(IButton, Dev15Button)                             \
  SPARE(ISpriteImage, LayoutSelectorDev15ButtonBgImage)   \
  SPARE(ILabel, LayoutSelectorDev15PrimaryLabel)          \
  SPARE(IButton, Stage01Button)                           \
  SPARE(ISpriteImage, LayoutSelectorStage01ButtonBgImage) \
  SPARE(ILabel, LayoutSelectorStage01PrimaryLabel)        \
  SPARE(IButton, Stage02Button)                           \
  SPARE(ISpriteImage, LayoutSelectorStage02ButtonBgImage) \
  SPARE(ILabel, LayoutSelectorStage02PrimaryLabel)        \
  SPARE(IButton, Stage03Button)                           \
  SPARE(ISpriteImage, LayoutSelectorStage03ButtonBgImage) \
  SPARE(ILabel, LayoutSelectorStage03PrimaryLabel)        \
  SPARE(IButton, Stage04Button)                           \
  SPARE(ISpriteImage, LayoutSelectorStage04ButtonBgImage) \
  SPARE(ILabel, LayoutSelectorStage04PrimaryLabel)
/* Six leading entries and eighteen environments of three entries each make the 60 entries expanded
   here. The buttons and labels all go through SPARE, so code that wants to use one by name first
   has to account for what SPARE gives it. */
VANTOR_BINDING(DevEnvSelectorElements, "ui_dev_env_selector", ELEMENTS)
#undef ELEMENTS
