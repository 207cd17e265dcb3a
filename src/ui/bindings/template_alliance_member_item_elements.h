#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_alliance_member_stat_elements.h"
#include "ui/bindings/template_alliance_role_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

#define ELEMENTS(USED, SPARE)                                        \
  USED(IElement, RootElement)                                        \
  USED(IButton, TemplateAllianceMemberItemButton)                    \
  USED(ITemplate<TemplateProfilePicElements>, IconTemplate)          \
  SPARE(ISpriteImage, LineImage)                                     \
  SPARE(ISpriteImage, PanelDefaultImage)                             \
  USED(ILabel, LevelLabel)                                           \
  SPARE(ISpriteImage, BadgeImage)                                    \
  USED(ILabel, RankLabel)                                            \
  SPARE(IElement, NameElement)                                       \
  USED(ILabel, NameLabel)                                            \
  USED(ITemplate<TemplateAllianceRoleElements>, RoleTemplate)        \
  SPARE(IElement, StatsElement)                                      \
  USED(ITemplate<TemplateAllianceMemberStatElements>, Stat1Template) \
  USED(ITemplate<TemplateAllianceMemberStatElements>, Stat2Template) \
  USED(ITemplate<TemplateAllianceMemberStatElements>, Stat3Template)
VANTOR_BINDING(TemplateAllianceMemberItemElements, "ui_template_alliance_member_item", ELEMENTS)
#undef ELEMENTS
