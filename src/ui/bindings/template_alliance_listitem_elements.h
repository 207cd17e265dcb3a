#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_reward_horizontal_elements.h"

#define ELEMENTS(USED, SPARE)                                            \
  USED(IElement, RootElement)                                            \
  USED(IButton, TemplateAllianceStatItemButton)                          \
  SPARE(ISpriteImage, LineImage)                                         \
  USED(ISpriteImage, AllianceAvatarImage)                                \
  USED(ILabel, AllianceNameLabel)                                        \
  USED(ILabel, CapacityLabel)                                            \
  USED(ITemplate<TemplateRewardHorizontalElements>, ArenaMedalsTemplate) \
  SPARE(IElement, ActionsElement)                                        \
  USED(ILabel, StatusLabel)                                              \
  USED(ITemplate<BtnTemplatePrimaryElements>, ButtonRequestTemplate)
VANTOR_BINDING(TemplateAllianceListitemElements, "ui_template_alliance_listitem", ELEMENTS)
#undef ELEMENTS
