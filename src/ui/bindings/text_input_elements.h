/*
 * Declares a text input binding with the input field itself, a default label and a nested continue
 * button USED. The frame images, the name button and DisplayLabel are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  SPARE(IElement, InputElement)         \
  SPARE(ISpriteImage, BgImage)          \
  SPARE(IButton, InputNameButton)       \
  SPARE(ISpriteImage, InputBgImage)     \
  SPARE(ISpriteImage, InputStrokeImage) \
  USED(IInputField, InputInputField)    \
  USED(ILabel, DefaultLabel)            \
  SPARE(ILabel, DisplayLabel)           \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate)
VANTOR_BINDING(TextInputElements, "ui_text_input", ELEMENTS)
#undef ELEMENTS
