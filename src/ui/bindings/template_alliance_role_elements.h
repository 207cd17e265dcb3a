#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)   \
  USED(ISpriteImage, RootImage) \
  USED(ILabel, RoleLabel)
VANTOR_BINDING(TemplateAllianceRoleElements, "ui_template_alliance_role", ELEMENTS)
#undef ELEMENTS
