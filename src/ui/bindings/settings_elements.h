/*
 * Declares the binding for the settings UI, which has side tabs for settings and about, a help
 * button, a Google Play section, two groups of setting cells, two drop-downs and an about page.
 * One list macro holds all 87 rows, and VANTOR_BINDING expands it into SettingsElements. The 55
 * USED rows cover the texts, buttons, slider, drop-downs and both content pages, while most of the
 * 32 SPARE rows are containers and artwork. Buttons come in through five shared template bindings,
 * so each of those types must be declared by an include before the expansion.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_end_elements.h"
#include "ui/bindings/btn_template_tab_side_elements.h"

/* Go by the G and C numbers to find a setting: NonBattleG2C3Button4Template is the fourth button
   of group 2, cell 3. The trailing Setting number is no substitute, since cells 2, 4 and 5 of
   group 2 all end in Setting2Label. Row order does not follow the cells either, as group 1 lists
   cell 3 before cell 2. PlayerIdLabel and PlayerIdLabelLabel are two different labels of one type,
   as are BuildLabel and BuildLabelLabel, so a mix-up compiles. Both drop-downs have their own list
   box, image and grid, but there is a single DropDownScrimButton. */
#define ELEMENTS(USED, SPARE)                                                   \
  USED(IElement, RootElement)                                                   \
  SPARE(IElement, RootSettingsElement)                                          \
  SPARE(IElement, LeftElement)                                                  \
  SPARE(IElement, ColumnLeftButtonsElement)                                     \
  USED(ITemplate<BtnTemplateTabSideElements>, BtnSettingsTemplate)              \
  USED(ITemplate<BtnTemplateTabSideElements>, BtnAboutTemplate)                 \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnHelpTemplate)                  \
  USED(IElement, GooglePlayElement)                                             \
  USED(ILabel, GooglePlayLabel)                                                 \
  USED(ITemplate<BtnTemplateSecondaryTextIconElements>, BtnGooglePlayTemplate)  \
  SPARE(IElement, ColumnRightElement)                                           \
  SPARE(ISpriteImage, ColumnRightBgImage)                                       \
  USED(IElement, SettingsContentElement)                                        \
  SPARE(IElement, RootSettingsColumnRightSettingsContentSettingsElement)        \
  USED(ISpriteImage, SettingsViewportImage)                                     \
  SPARE(IElement, VlgSettingsContentElement)                                    \
  SPARE(ISpriteImage, SettingsCameraImage)                                      \
  SPARE(IElement, NonBattleG1Cell1ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG1C1Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG1C1Button2Template)   \
  USED(ILabel, NonBattleG1C1Setting1Label)                                      \
  SPARE(ISpriteImage, SettingsAimImage)                                         \
  USED(ILabel, NonBattleG1C3Setting3Label)                                      \
  SPARE(IElement, G1Cell3CellSliderElement)                                     \
  USED(ISlider, AimSliderSlider)                                                \
  SPARE(ISpriteImage, AimSliderBgImage)                                         \
  SPARE(ISpriteImage, AimSliderHandleImage)                                     \
  SPARE(IElement, AimSliderTextElement)                                         \
  USED(ILabel, AimLowLabel)                                                     \
  USED(ILabel, AimMedLabel)                                                     \
  USED(ILabel, AimHighLabel)                                                    \
  USED(ISpriteImage, SettingsLanguageImage)                                     \
  USED(ITemplate<BtnTemplateSecondaryTextIconEndElements>, LanguageBtnTemplate) \
  USED(ILabel, NonBattleG1C2Setting2Label)                                      \
  SPARE(ISpriteImage, SettingsRegionImage)                                      \
  USED(ITemplate<BtnTemplateSecondaryTextIconEndElements>, RegionBtnTemplate)   \
  USED(ILabel, NonBattleG1C4Setting4Label)                                      \
  SPARE(ISpriteImage, SettingsMusicImage)                                       \
  SPARE(IElement, NonBattleG2Cell1ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C1Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C1Button2Template)   \
  USED(ILabel, NonBattleG2C1Setting1Label)                                      \
  SPARE(ISpriteImage, SettingsSfxImage)                                         \
  SPARE(IElement, NonBattleG2Cell2ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C2Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C2Button2Template)   \
  USED(ILabel, NonBattleG2C2Setting2Label)                                      \
  SPARE(ISpriteImage, SettingsGraphicsImage)                                    \
  SPARE(IElement, NonBattleG2Cell3ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C3Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C3Button2Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C3Button3Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C3Button4Template)   \
  USED(ILabel, NonBattleG2C3Setting3Label)                                      \
  USED(ISpriteImage, SettingsCombatVibrationImage)                              \
  USED(ILabel, NonBattleG2C4Setting2Label)                                      \
  SPARE(IElement, NonBattleG2Cell4ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C4Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C4Button2Template)   \
  USED(ISpriteImage, SettingsMatchVibrationImage)                               \
  USED(ILabel, NonBattleG2C5Setting2Label)                                      \
  SPARE(IElement, NonBattleG2Cell5ButtonsElement)                               \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C5Button1Template)   \
  USED(ITemplate<BtnTemplateSecondaryElements>, NonBattleG2C5Button2Template)   \
  SPARE(ISpriteImage, ScrollbarImage)                                           \
  SPARE(IElement, SlidingAreaElement)                                           \
  SPARE(ISpriteImage, HandleImage)                                              \
  USED(IButton, DropDownScrimButton)                                            \
  USED(IListBox, DropDownListBox)                                               \
  USED(ISpriteImage, DropDownImage)                                             \
  USED(IElement, GrdDropDownElement)                                            \
  USED(IListBox, DropDownRegionListBox)                                         \
  USED(ISpriteImage, DropDownRegionImage)                                       \
  USED(IElement, GrdDropDownRegionElement)                                      \
  USED(IElement, AboutContentElement)                                           \
  SPARE(IElement, PlayerInfoElement)                                            \
  SPARE(IElement, PlayerElement)                                                \
  USED(ILabel, PlayerIdLabelLabel)                                              \
  USED(ILabel, PlayerIdLabel)                                                   \
  SPARE(IElement, BuildElement)                                                 \
  USED(ILabel, BuildLabel)                                                      \
  USED(ILabel, BuildLabelLabel)                                                 \
  SPARE(ISpriteImage, SpacerImage)                                              \
  SPARE(ISpriteImage, EngineImage)                                              \
  SPARE(ILabel, EngineLabel)                                                    \
  USED(ITemplate<BtnTemplatePrimaryElements>, NonBattlePrivacyButtonTemplate)   \
  USED(ITemplate<BtnTemplatePrimaryElements>, NonBattleTermsButtonTemplate)
/* Every row above except the last ends in a backslash, because the macro must be one logical line
   by the time it is expanded here. A row added at the end needs a backslash on the row before it.
   A double-slash comment inside the list would swallow the rows after it, since lines are joined
   before comments are removed. Template arguments must also stay free of top-level commas:
   ITemplate<A> is one macro argument, but ITemplate<A, B> would be split into two, as angle
   brackets do not protect commas. */
VANTOR_BINDING(SettingsElements, "ui_settings", ELEMENTS)
#undef ELEMENTS
