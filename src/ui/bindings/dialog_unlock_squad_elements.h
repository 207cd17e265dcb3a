#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  SPARE(ISpriteImage, RootSquadImage)      \
  USED(ISpriteImage, RootSquadSquadImage)  \
  SPARE(IElement, NameElement)             \
  SPARE(ISpriteImage, TitleBgSolidImage)   \
  SPARE(ISpriteImage, TitleBgImage)        \
  SPARE(ISpriteImage, DividerTopImage)     \
  SPARE(ISpriteImage, DividerTopGlowImage) \
  USED(ILabel, ItemLabelLabel)             \
  SPARE(ISpriteImage, DividerBotImage)     \
  SPARE(ISpriteImage, DividerBotGlowImage) \
  USED(ILabel, DescriptionLabel)           \
  SPARE(IElement, ClassElement)            \
  USED(ISpriteImage, IconClassImage)       \
  USED(ILabel, ClassLabel)                 \
  USED(ITemplate<BtnTemplatePrimaryElements>, ConfirmTemplate)
VANTOR_BINDING(DialogUnlockSquadElements, "ui_dialog_unlock_squad", ELEMENTS)
#undef ELEMENTS
