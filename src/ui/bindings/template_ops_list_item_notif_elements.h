#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE) \
  USED(IElement, RootElement) \
  SPARE(ISpriteImage, GradRefInImage)
VANTOR_BINDING(TemplateOpsListItemNotifElements, "ui_template_ops_listItem_notif", ELEMENTS)
#undef ELEMENTS
