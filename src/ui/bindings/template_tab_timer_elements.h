/*
 * Declares a timed tab binding that reuses the names TabTemplateButton and TabLabel from
 * TemplateTabElements, but marks them SPARE like the rest below the root.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)             \
  USED(IElement, RootElement)             \
  SPARE(IButton, TabTemplateButton)       \
  SPARE(ISpriteImage, TabBgImage)         \
  SPARE(ISpriteImage, TabBgSelectedImage) \
  SPARE(ISpriteImage, TabBgStrokeImage)   \
  SPARE(ILabel, TabLabel)                 \
  SPARE(ILabel, TimerLabel)               \
  SPARE(ILabel, TimerLabelLabel)
VANTOR_BINDING(TemplateTabTimerElements, "ui_template_tab_timer", ELEMENTS)
#undef ELEMENTS
