/*
 * Lists the elements of "ui_mission_select" for MissionSelectElements, splitting them between the
 * USED and SPARE macros. The USED side covers the root, a mission list box, one image, four labels
 * and an info button template. Backgrounds, dividers and scrollbar parts go to SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_info_elements.h"

/* Lines are joined before comments are removed, so a // comment after an entry here would swallow
   the entries below it. A new last entry needs a backslash added to the line above it and none on
   its own. */
#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  SPARE(IElement, UiElement)                     \
  SPARE(IElement, BgElement)                     \
  SPARE(ISpriteImage, BgImage)                   \
  SPARE(ISpriteImage, BgGroundImage)             \
  SPARE(IElement, MissionsElement)               \
  SPARE(ISpriteImage, MissionCardsViewportImage) \
  USED(IListBox, GrdMissionsListBox)             \
  SPARE(ISpriteImage, FadeoutMaskImage)          \
  SPARE(ISpriteImage, FadeoutImage)              \
  SPARE(ISpriteImage, ScrollbarImage)            \
  SPARE(IElement, SlidingAreaElement)            \
  SPARE(ISpriteImage, HandleImage)               \
  SPARE(IElement, InstructionsElement)           \
  SPARE(ISpriteImage, InstructionsBgImage)       \
  USED(ILabel, InstructionsLabel)                \
  SPARE(ISpriteImage, GradientImage)             \
  SPARE(IElement, LeftElement)                   \
  USED(ISpriteImage, MissionImage)               \
  SPARE(IElement, StoryDescriptionElement)       \
  USED(ILabel, StoryDescriptionLabel)            \
  SPARE(IElement, FeaturedInfoElement)           \
  SPARE(ISpriteImage, TitleBgImage)              \
  SPARE(ISpriteImage, DividerTopImage)           \
  USED(ILabel, FeaturedItemLabel)                \
  SPARE(ISpriteImage, DividerBotImage)           \
  SPARE(ISpriteImage, MedalsImage)               \
  SPARE(ISpriteImage, NormalMedalImage)          \
  USED(ILabel, NumberLabel)                      \
  USED(ITemplate<BtnTemplateInfoElements>, InfoAdventuresTemplate)
/* InfoAdventuresTemplate has the type ITemplate<BtnTemplateInfoElements>, which is why that
   button's header is included above. The type passes as one macro argument because it holds no
   comma; a template type with two arguments would be split in two. */
VANTOR_BINDING(MissionSelectElements, "ui_mission_select", ELEMENTS)
#undef ELEMENTS
