#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                     \
  USED(IElement, RootElement)                     \
  USED(IButton, ProfilePicButton)                 \
  SPARE(ISpriteImage, ProfilePicPicImage)         \
  SPARE(ISpriteImage, BgCellImage)                \
  USED(ISpriteImage, ProfilePicPicBgCellPicImage) \
  SPARE(ISpriteImage, StrokeImage)                \
  SPARE(ISpriteImage, EditImage)                  \
  SPARE(IElement, SelectedElement)                \
  SPARE(ISpriteImage, SelectedSkrimImage)         \
  SPARE(ISpriteImage, SelectedCheckImage)         \
  SPARE(ISpriteImage, SelectedCheck2Image)        \
  SPARE(ISpriteImage, SelectedGlowTopImage)       \
  SPARE(ISpriteImage, SelectedGlowBotImage)
VANTOR_BINDING(TemplateProfilePicElements, "ui_template_profile_pic", ELEMENTS)
#undef ELEMENTS
