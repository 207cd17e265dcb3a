/*
 * Declares the binding for the team select UI, which covers a team with its power meter, a healing
 * panel, a character picker with a filter, and buttons to play or simulate a mission. The list
 * macro names 61 elements and VANTOR_BINDING expands it into TeamSelectElements. RootElement is
 * the only row tagged USED; the other 60, buttons, labels and list boxes included, are SPARE. No
 * template header is included because the six buttons are plain IButton rows with their images and
 * labels listed beside them.
 */
#pragma once

#include "ui/bindings/binding.h"

/* Several names differ by very little. HealButton, HealBgImage and HealLabel come near the top,
   while HealElement comes later with the heal list box and the heal cost rows.
   CharSelectCharSelectCharSelectBgImage and CharSelectCharSelectBgCharSelectBgImage are two
   separate images, told apart only by the Bg in the middle. The meter has two numbered segments,
   each with an element, a background and an IProgressImage fill, as in Power2Element,
   Power2BgImage and MtrPower2Image. */
#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  SPARE(IElement, UiElement)                                   \
  SPARE(IElement, BgElement)                                   \
  SPARE(ISpriteImage, BgTeamSelectImage)                       \
  SPARE(ISpriteImage, BgCoverImage)                            \
  SPARE(IButton, HealButton)                                   \
  SPARE(ISpriteImage, HealBgImage)                             \
  SPARE(ILabel, HealLabel)                                     \
  SPARE(IElement, TeamElement)                                 \
  SPARE(IElement, PowerMeterElement)                           \
  SPARE(IElement, GrdRecommendedClassElement)                  \
  SPARE(ISpriteImage, ClassIconImage)                          \
  SPARE(IElement, MeterElement)                                \
  SPARE(ISpriteImage, MeterBgImage)                            \
  SPARE(IElement, Power1Element)                               \
  SPARE(ISpriteImage, Power1BgImage)                           \
  SPARE(IProgressImage, MtrPower1Image)                        \
  SPARE(IElement, Power2Element)                               \
  SPARE(ISpriteImage, Power2BgImage)                           \
  SPARE(IProgressImage, MtrPower2Image)                        \
  SPARE(ILabel, PowerLabel)                                    \
  SPARE(ILabel, CurrentPowerLabel)                             \
  SPARE(ILabel, RecommendedPowerLabel)                         \
  SPARE(ISpriteImage, SkrimImage)                              \
  SPARE(IListBox, MembersListBox)                              \
  SPARE(ISpriteImage, MembersViewPortImage)                    \
  SPARE(IElement, GrdMembersElement)                           \
  SPARE(IElement, HealElement)                                 \
  SPARE(IListBox, HealBtnsListBox)                             \
  SPARE(ISpriteImage, HealBtnsImage)                           \
  SPARE(IElement, GrdHealBtnsElement)                          \
  SPARE(IButton, CloseButton)                                  \
  SPARE(ISpriteImage, IconBgImage)                             \
  SPARE(ISpriteImage, IconCloseImage)                          \
  SPARE(IElement, VitagelCountElement)                         \
  SPARE(ILabel, VitagelLabel)                                  \
  SPARE(ISpriteImage, HealCostIconImage)                       \
  SPARE(ILabel, HealCostLabel)                                 \
  SPARE(IElement, CharSelectElement)                           \
  SPARE(IButton, CharSelectButton)                             \
  SPARE(ISpriteImage, CharSelectCharSelectCharSelectBgImage)   \
  SPARE(ISpriteImage, IconCharsReadyImage)                     \
  SPARE(ISpriteImage, IconBackImage)                           \
  SPARE(ILabel, ReadyCharsLabel)                               \
  SPARE(IElement, CharSelectBgElement)                         \
  SPARE(ISpriteImage, CharSelectCharSelectBgCharSelectBgImage) \
  SPARE(IElement, FilterElement)                               \
  SPARE(IElement, GrdFilterElement)                            \
  SPARE(IButton, FilterButton)                                 \
  SPARE(ISpriteImage, FilterClassImage)                        \
  SPARE(ILabel, FilterLabel)                                   \
  SPARE(IListBox, CharSelectListBox)                           \
  SPARE(ISpriteImage, CharSelectViewPortImage)                 \
  SPARE(IElement, GrdCharSelectElement)                        \
  SPARE(IElement, BtnsElement)                                 \
  SPARE(IButton, PlayMissionButton)                            \
  SPARE(ISpriteImage, PlayMissionBgImage)                      \
  SPARE(ILabel, PlayMissionLabel)                              \
  SPARE(IButton, SimMissionButton)                             \
  SPARE(ISpriteImage, SimMissionBgImage)                       \
  SPARE(ILabel, SimMissionLabel)
/* The tag is chosen for each list on its own, so the same name can be USED in one binding and
   SPARE in another. To change how a row is treated here, change its tag and leave its type and
   name alone. */
VANTOR_BINDING(TeamSelectElements, "ui_team_select", ELEMENTS)
#undef ELEMENTS
