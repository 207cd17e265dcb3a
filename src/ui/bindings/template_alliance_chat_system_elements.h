#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_battle_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  SPARE(IElement, ChatSystemElement)                           \
  SPARE(ISpriteImage, PanelDefaultImage)                       \
  USED(ILabel, NameLabel)                                      \
  USED(ILabel, TimeStampSystemLabel)                           \
  USED(ITemplate<BtnTemplatePrimaryElements>, Action1Template) \
  USED(ITemplate<BtnTemplatePrimaryElements>, Action2Template) \
  USED(ITemplate<BtnTemplateBattleElements>, Action3Template)
VANTOR_BINDING(TemplateAllianceChatSystemElements, "ui_template_alliance_chat_system", ELEMENTS)
#undef ELEMENTS
