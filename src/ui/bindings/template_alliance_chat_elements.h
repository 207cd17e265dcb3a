/*
 * Declares the binding for one alliance chat entry, with the sender's picture, badge, name and
 * role, a time stamp and the message text. The picture and the role are nested bindings from the
 * two template headers, which must be included before the list expands.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_alliance_role_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/* The entry has two background images, BgPanelOtherImage and BgPanelSelfImage, and both are USED
   so that code can address each by itself. BadgeImage is a row of this binding and not part of the
   nested profile picture type. */
#define ELEMENTS(USED, SPARE)                                      \
  USED(IElement, RootElement)                                      \
  SPARE(IElement, ChatElement)                                     \
  USED(ISpriteImage, BgPanelOtherImage)                            \
  USED(ISpriteImage, BgPanelSelfImage)                             \
  SPARE(IElement, ChatDetailsElement)                              \
  SPARE(IElement, ProfileElement)                                  \
  USED(ITemplate<TemplateProfilePicElements>, ProfileIconTemplate) \
  USED(ISpriteImage, BadgeImage)                                   \
  SPARE(IElement, MessageElement)                                  \
  SPARE(IElement, MessageTopElement)                               \
  SPARE(IElement, NameElement)                                     \
  USED(ILabel, NameLabel)                                          \
  USED(ITemplate<TemplateAllianceRoleElements>, RoleTemplate)      \
  SPARE(IElement, TimeElement)                                     \
  USED(ILabel, TimeStampLabel)                                     \
  SPARE(IElement, VlgChatTextElement)                              \
  USED(ILabel, TextLabel)
VANTOR_BINDING(TemplateAllianceChatElements, "ui_template_alliance_chat", ELEMENTS)
#undef ELEMENTS
