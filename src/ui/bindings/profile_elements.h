/*
 * Lists the elements of "ui_profile" for ProfileElements, covering an editing part and a viewing
 * part in one binding. EditElement goes with the name input, the picture list box and the cancel
 * and save buttons. ViewElement goes with the current picture, level and XP entries and a continue
 * button. Both are USED entries of type IElement, so each part can be reached through its own
 * element.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/* NameInputInputField and NameInputButton share a stem but have different types, and the input
   field is the USED one. Both IButton entries are SPARE; the USED buttons are the templates
   BtnCancelTemplate, BtnSaveTemplate and BtnContinueTemplate. Names such as NameLabelLabel and
   PictureLabelLabel end in a repeated word that belongs to the name, so code must spell them in
   full. */
#define ELEMENTS(USED, SPARE)                                            \
  USED(IElement, RootElement)                                            \
  SPARE(IElement, ProfileElement)                                        \
  USED(IElement, EditElement)                                            \
  SPARE(ISpriteImage, NameBGImage)                                       \
  SPARE(ISpriteImage, PictureBgImage)                                    \
  USED(ISpriteImage, CheckImage)                                         \
  SPARE(IButton, NameInputRefButton)                                     \
  USED(ILabel, NameLabelLabel)                                           \
  SPARE(IButton, NameInputButton)                                        \
  USED(IInputField, NameInputInputField)                                 \
  USED(ILabel, NameDefaultLabel)                                         \
  USED(ILabel, NameDisplayLabel)                                         \
  USED(ILabel, PictureLabelLabel)                                        \
  SPARE(IElement, GrdEditBtnsElement)                                    \
  USED(ITemplate<BtnTemplateSecondaryElements>, BtnCancelTemplate)       \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnSaveTemplate)           \
  SPARE(ISpriteImage, ScrollbarImage)                                    \
  SPARE(IElement, SlidingAreaElement)                                    \
  SPARE(ISpriteImage, HandleImage)                                       \
  USED(IListBox, PicsListBox)                                            \
  SPARE(ISpriteImage, PicsImage)                                         \
  SPARE(IElement, GrdPicsElement)                                        \
  USED(IElement, ViewElement)                                            \
  SPARE(IElement, NameElement)                                           \
  SPARE(ISpriteImage, TitleBgImage)                                      \
  SPARE(ISpriteImage, DividerTopImage)                                   \
  SPARE(ISpriteImage, DividerTopGlowImage)                               \
  SPARE(ILabel, RewardsLabelLabel)                                       \
  USED(ILabel, ManageNameLabelLabel)                                     \
  SPARE(ILabel, TimerLabel)                                              \
  SPARE(ISpriteImage, DividerBotImage)                                   \
  SPARE(ISpriteImage, DividerBotGlowImage)                               \
  USED(ITemplate<TemplateProfilePicElements>, ProfilePicCurrentTemplate) \
  USED(ILabel, AccountLevelDescriptionLabel)                             \
  SPARE(IElement, XpProgressElement)                                     \
  SPARE(IElement, XpProgressMeterElement)                                \
  SPARE(ISpriteImage, XpProgressBackgroundImage)                         \
  USED(IProgressImage, MtrNewXPImage)                                    \
  USED(IProgressImage, MtrCurXPImage)                                    \
  USED(ILabel, LevelLabel)                                               \
  USED(ILabel, XpCountLabel)                                             \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate)
/* MtrNewXPImage and MtrCurXPImage are two separate progress images, so a change in XP can involve
   both values, and setting one does not stand in for the other. BtnSaveTemplate and
   BtnContinueTemplate share the primary button type, while BtnCancelTemplate uses the secondary
   one. RewardsLabelLabel and TimerLabel are SPARE here, although PvpLadderElements lists the same
   two names as USED. */
VANTOR_BINDING(ProfileElements, "ui_profile", ELEMENTS)
#undef ELEMENTS
