/*
 * Lists the elements of the `ui_alliance` layout as one macro table and turns the table into the
 * class `AllianceElements`. Every row pairs an interface type with an element name and goes
 * through one of two callbacks, `USED` or `SPARE`, which whoever expands the table supplies.
 * Nested layouts appear as `ITemplate<...>` rows, so the includes bring in the binding class that
 * each of them names. Those includes have to stay above the table, because the binding headers
 * define and undefine the same macro name `ELEMENTS`.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/btn_template_secondary_icon_elements.h"
#include "ui/bindings/template_alliance_side_elements.h"
#include "ui/bindings/text_input_elements.h"

/* The suffix of a name follows its type: `IElement` gives `Element`, `ISpriteImage` gives `Image`,
   `IListBox` gives `ListBox`. That lets `InfoImage` and `InfoButton` share a stem without a clash.
   Chat input is reached through `TextInputTemplate`, while the single input rows such as
   `InputPanelChatInputField` are `SPARE`. `BtnTemplateSecondaryElements` is named only by the
   `SPARE` row `FriendlyBattleTemplate`, so its include serves that row alone. Every row but the
   last needs its trailing backslash. */
#define ELEMENTS(USED, SPARE)                                            \
  USED(IElement, RootElement)                                            \
  SPARE(IElement, BgElement)                                             \
  SPARE(ISpriteImage, BgImage)                                           \
  SPARE(ISpriteImage, BgGroundImage)                                     \
  USED(IElement, ContainerElement)                                       \
  SPARE(IElement, SidebarElement)                                        \
  USED(ITemplate<TemplateAllianceSideElements>, CrateProgressTemplate)   \
  SPARE(ISpriteImage, ContentImage)                                      \
  SPARE(ISpriteImage, ScrollbarImage)                                    \
  SPARE(IElement, SlidingAreaElement)                                    \
  SPARE(ISpriteImage, HandleImage)                                       \
  SPARE(IElement, ChatListElement)                                       \
  SPARE(ISpriteImage, ChatListImage)                                     \
  USED(IListBox, VlgChatListListBox)                                     \
  SPARE(IElement, HeaderElement)                                         \
  SPARE(IElement, HeaderPanelElement)                                    \
  SPARE(ISpriteImage, TitleBgImage)                                      \
  SPARE(ISpriteImage, DividerTopImage)                                   \
  SPARE(ISpriteImage, DividerTopGlowNameImage)                           \
  SPARE(ISpriteImage, IconInfoImage)                                     \
  SPARE(ISpriteImage, DividerBotImage)                                   \
  SPARE(ISpriteImage, DividerBotGlowNameImage)                           \
  SPARE(IElement, NameElement)                                           \
  SPARE(IElement, IconElement)                                           \
  USED(ISpriteImage, IconImage)                                          \
  USED(ILabel, AllianceNameLabel)                                        \
  SPARE(IElement, InfoIconElement)                                       \
  SPARE(ISpriteImage, InfoImage)                                         \
  USED(IButton, InfoButton)                                              \
  SPARE(IElement, OnlineElement)                                         \
  SPARE(ILabel, OnlineNotifLabel)                                        \
  SPARE(ISpriteImage, OnlineNotifImage)                                  \
  SPARE(IElement, FooterElement)                                         \
  SPARE(ISpriteImage, FooterBgImage)                                     \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, MessageTemplate)     \
  SPARE(ITemplate<BtnTemplateSecondaryElements>, FriendlyBattleTemplate) \
  USED(ITemplate<TextInputElements>, TextInputTemplate)                  \
  SPARE(IInputField, InputPanelChatInputField)                           \
  SPARE(ISpriteImage, InputPanelChatImage)                               \
  SPARE(ILabel, InputDefaultChatLabel)                                   \
  SPARE(ILabel, InputDisplayChatLabel)                                   \
  SPARE(IButton, SkrimButton)
/* `ELEMENTS` has no parentheses here, so it is handed over by name and expands only when applied
   to two row macros. */
VANTOR_BINDING(AllianceElements, "ui_alliance", ELEMENTS)
#undef ELEMENTS
