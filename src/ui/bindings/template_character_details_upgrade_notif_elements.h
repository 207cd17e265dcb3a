#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE) \
  USED(IElement, RootElement) \
  SPARE(ISpriteImage, GradRefInImage)
VANTOR_BINDING(TemplateCharacterDetailsUpgradeNotifElements,
               "ui_template_character_details_upgrade_notif", ELEMENTS)
#undef ELEMENTS
