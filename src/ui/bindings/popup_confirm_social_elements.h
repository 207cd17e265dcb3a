/*
 * Lists the elements of "ui_popup_confirm_social" for PopupConfirmSocialElements. It holds two
 * content groups, one around ConfirmRestartElement and one around AccountDetectedElement, with a
 * single pair of button templates for both.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/* The buttons are named by side and not by action: ButtonLeftTemplate uses the secondary type and
   ButtonRightTemplate the primary one. Code that reacts to them must know which group is in use,
   because the names do not tell what a press means. */
#define ELEMENTS(USED, SPARE)                                       \
  USED(IElement, RootElement)                                       \
  SPARE(IElement, ButtonsElement)                                   \
  USED(ITemplate<BtnTemplateSecondaryElements>, ButtonLeftTemplate) \
  USED(ITemplate<BtnTemplatePrimaryElements>, ButtonRightTemplate)  \
  USED(IElement, ConfirmRestartElement)                             \
  SPARE(ISpriteImage, IconAlertGlowImage)                           \
  SPARE(ISpriteImage, IconAlertImage)                               \
  USED(ILabel, RestartTextLabel)                                    \
  USED(IElement, AccountDetectedElement)                            \
  SPARE(ISpriteImage, ProfileGlowImage)                             \
  SPARE(ISpriteImage, ProfileGlowTopImage)                          \
  USED(ITemplate<TemplateProfilePicElements>, AccountIconTemplate)  \
  USED(ILabel, AccountTextLabel)                                    \
  USED(ILabel, AccountNameLabel)                                    \
  USED(ILabel, AccountLevelLabel)
/* ConfirmRestartElement has one label, RestartTextLabel. The account group has three labels, for
   text, name and level, plus AccountIconTemplate, whose type comes from the profile picture
   header. The glow and alert images are SPARE. */
VANTOR_BINDING(PopupConfirmSocialElements, "ui_popup_confirm_social", ELEMENTS)
#undef ELEMENTS
