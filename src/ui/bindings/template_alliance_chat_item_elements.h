#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_profile_pic_elements.h"

#define ELEMENTS(USED, SPARE)                                       \
  USED(IElement, RootElement)                                       \
  SPARE(IElement, TemplateAllianceListitemElement)                  \
  SPARE(ISpriteImage, BgPanelImage)                                 \
  SPARE(ITemplate<TemplateProfilePicElements>, ProfileIconTemplate) \
  SPARE(ILabel, TimeStampLabel)                                     \
  SPARE(ILabel, NameLabel)                                          \
  SPARE(IElement, VlgChatTextElement)                               \
  SPARE(ILabel, TextLabel)                                          \
  SPARE(ISpriteImage, BadgeImage)
VANTOR_BINDING(TemplateAllianceChatItemElements, "ui_template_alliance_chat_item", ELEMENTS)
#undef ELEMENTS
