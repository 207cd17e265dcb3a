#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                            \
  USED(ISpriteImage, RootImage)                          \
  SPARE(ISpriteImage, TemplateOpsEventInfoListItemImage) \
  SPARE(ISpriteImage, TitleLineImage)                    \
  SPARE(ILabel, NameLabel)                               \
  SPARE(ILabel, PointsLabel)
VANTOR_BINDING(TemplateOpsEventInfoListItemElements, "ui_template_ops_event_info_listItem",
               ELEMENTS)
#undef ELEMENTS
