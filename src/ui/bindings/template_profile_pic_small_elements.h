#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                    \
  USED(IElement, RootElement)                    \
  SPARE(IElement, CharacterPortraitSmallElement) \
  SPARE(ISpriteImage, ContainerImage)            \
  USED(ISpriteImage, CharacterPortraitImage)     \
  SPARE(ISpriteImage, ContainerStrokeImage)
VANTOR_BINDING(TemplateProfilePicSmallElements, "ui_template_profile_pic_small", ELEMENTS)
#undef ELEMENTS
