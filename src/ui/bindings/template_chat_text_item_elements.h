#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IElement, TemplateChatTextItemElement) \
  SPARE(ISpriteImage, PanelDefaultImage)       \
  SPARE(ILabel, TextLabel)                     \
  SPARE(ILabel, TimestampLabel)
VANTOR_BINDING(TemplateChatTextItemElements, "ui_template_chat_text_item", ELEMENTS)
#undef ELEMENTS
