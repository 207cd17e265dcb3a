#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                        \
  USED(ISpriteImage, RootImage)                      \
  SPARE(ISpriteImage, TemplateOpsEventListItemImage) \
  SPARE(ISpriteImage, TitleLineImage)                \
  SPARE(IButton, InfoButton)                         \
  SPARE(IButton, CarrotButton)                       \
  SPARE(ILabel, NameLabel)                           \
  SPARE(ILabel, EventTaskProgressLabel)              \
  SPARE(ISpriteImage, CheckMarkImage)
VANTOR_BINDING(TemplateOpsEventListItemElements, "ui_template_ops_event_listItem", ELEMENTS)
#undef ELEMENTS
