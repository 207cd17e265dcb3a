/*
 * Lists the elements of "ui_notification_global_error" for NotificationGlobalErrorElements, whose
 * text is a single label.
 */
#pragma once

#include "ui/bindings/binding.h"

/* TextLabel is the one label here, so a message with a separate title would need a new entry. */
#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  USED(IElement, NotificationGlobalErrorElement) \
  SPARE(ISpriteImage, BgImage)                   \
  SPARE(ISpriteImage, GlowTopImage)              \
  SPARE(ISpriteImage, GlowBotImage)              \
  USED(ILabel, TextLabel)
/* PopupConfirmSmallElements also lists a TextLabel. The two belong to different bindings, so a
   change to one list leaves the other as it is. */
VANTOR_BINDING(NotificationGlobalErrorElements, "ui_notification_global_error", ELEMENTS)
#undef ELEMENTS
