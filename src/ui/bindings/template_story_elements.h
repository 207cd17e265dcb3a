/*
 * Declares a story card binding in which the button, the story picture and every label are USED.
 * Apart from the root, the plain elements for tag, lock state, title and medals are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The lock state has two separate labels, LockedLabel and UnlockedLabel, both USED, while
   LockedElement and the two matching images are SPARE. */
#define ELEMENTS(USED, SPARE)               \
  USED(IElement, RootElement)               \
  USED(IButton, StoryCardButton)            \
  SPARE(ISpriteImage, StoryBgShadowImage)   \
  SPARE(ISpriteImage, StoryBgImage)         \
  SPARE(ISpriteImage, StoryStrokeImage)     \
  SPARE(ISpriteImage, MaskImage)            \
  USED(ISpriteImage, StoryImage)            \
  SPARE(ISpriteImage, DivImage)             \
  SPARE(IElement, TagElement)               \
  SPARE(ISpriteImage, TagBgImage)           \
  SPARE(IElement, LockedElement)            \
  SPARE(ISpriteImage, UnlockedImage)        \
  SPARE(ISpriteImage, LockedImage)          \
  USED(ILabel, LockedLabel)                 \
  USED(ILabel, UnlockedLabel)               \
  USED(ILabel, TagTitleLabel)               \
  SPARE(IElement, TitleElement)             \
  USED(ILabel, TitleLabel)                  \
  SPARE(IElement, MedalsElement)            \
  SPARE(IElement, StarElement)              \
  SPARE(ISpriteImage, NormalMedalImage)     \
  SPARE(ISpriteImage, NormalMedalGlowImage) \
  USED(ILabel, NumberLabel)
VANTOR_BINDING(TemplateStoryElements, "ui_template_story", ELEMENTS)
#undef ELEMENTS
