#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

#define ELEMENTS(USED, SPARE)                                       \
  USED(IElement, RootElement)                                       \
  SPARE(IElement, TemplateAllianceMemberItemElement)                \
  SPARE(ITemplate<TemplateProfilePicElements>, ProfileIconTemplate) \
  SPARE(ISpriteImage, PanelDefaultImage)                            \
  SPARE(ILabel, NameLabel)                                          \
  SPARE(ILabel, RoleLabel)                                          \
  SPARE(ITemplate<BtnTemplatePrimaryElements>, Action1Template)     \
  SPARE(ITemplate<BtnTemplatePrimaryElements>, Action2Template)
VANTOR_BINDING(TemplateAllianceChatSystemItemElements, "ui_template_alliance_chat_system_item",
               ELEMENTS)
#undef ELEMENTS
