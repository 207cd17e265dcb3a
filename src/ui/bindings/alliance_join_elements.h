/*
 * Binds the `ui_alliance_join` layout to the class `AllianceJoinElements` through a table of typed
 * rows, each sorted into `USED` or `SPARE`. The rows cover a side panel with a create button, a
 * header with a text input, and a list box. The side panel has the same nested type,
 * `TemplateAllianceSideElements`, as the one in `ui_alliance`, but under the name
 * `CrateAdvertisementTemplate`.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/template_alliance_side_elements.h"

/* Unlike in `ui_alliance`, the text input is not a nested template here: its button, image, field
   and default label are `USED` rows of this table, and only `InputDisplayLabel` among the labels
   of the input is `SPARE`. Do not put a `//` comment between the rows, since the backslash joins
   the lines first and the comment would swallow all rows after it. */
#define ELEMENTS(USED, SPARE)                                               \
  USED(IElement, RootElement)                                               \
  SPARE(IElement, BgElement)                                                \
  SPARE(ISpriteImage, BgImage)                                              \
  SPARE(ISpriteImage, BgGroundImage)                                        \
  USED(IElement, ContainerJoinElement)                                      \
  SPARE(IElement, SidebarJoinElement)                                       \
  USED(ITemplate<TemplateAllianceSideElements>, CrateAdvertisementTemplate) \
  USED(ITemplate<BtnTemplateSecondaryElements>, ButtonCreateTemplate)       \
  SPARE(ISpriteImage, ContentJoinImage)                                     \
  SPARE(ISpriteImage, ScrollbarJoinImage)                                   \
  SPARE(IElement, SlidingAreaElement)                                       \
  SPARE(ISpriteImage, HandleImage)                                          \
  SPARE(ISpriteImage, ContentJoinGradImage)                                 \
  SPARE(IElement, HeaderJoinElement)                                        \
  SPARE(IElement, HeaderJoinPanelElement)                                   \
  SPARE(ISpriteImage, TitleBgImage)                                         \
  SPARE(ISpriteImage, DividerTopImage)                                      \
  SPARE(ISpriteImage, DividerTopGlowNameImage)                              \
  SPARE(ISpriteImage, IconInfoJoinImage)                                    \
  SPARE(ISpriteImage, DividerBotImage)                                      \
  SPARE(ISpriteImage, DividerBotGlowNameImage)                              \
  SPARE(IButton, InfoJoinButton)                                            \
  SPARE(IElement, NameJoinElement)                                          \
  USED(ILabel, AllianceNameJoinLabel)                                       \
  SPARE(ISpriteImage, HeaderJoinInputPanelImage)                            \
  SPARE(ISpriteImage, HeaderJoinInputPanelInputPanelImage)                  \
  USED(IButton, InputStateButton)                                           \
  USED(ISpriteImage, InputStateImage)                                       \
  USED(IInputField, InputPanelInputField)                                   \
  USED(ILabel, InputDefaultLabel)                                           \
  SPARE(ILabel, InputDisplayLabel)                                          \
  SPARE(IElement, AllianceListElement)                                      \
  SPARE(ISpriteImage, AllianceListImage)                                    \
  USED(IListBox, VlgAllianceListListBox)                                    \
  SPARE(IButton, SkrimButton)
/* The table must still be defined when this line expands, so the `#undef` has to stay below it. */
VANTOR_BINDING(AllianceJoinElements, "ui_alliance_join", ELEMENTS)
#undef ELEMENTS
