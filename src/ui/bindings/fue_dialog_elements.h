#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  USED(ISpriteImage, FueDialogImage)         \
  SPARE(IElement, ButtonBgElement)           \
  SPARE(ISpriteImage, ButtonBgImage)         \
  SPARE(ISpriteImage, ContentImage)          \
  SPARE(IElement, IconElement)               \
  USED(ISpriteImage, IconImage)              \
  SPARE(IElement, TextElement)               \
  USED(ILabel, TextLabel)                    \
  SPARE(IElement, IconAndTextElement)        \
  USED(ISpriteImage, IconAndTextIconImage)   \
  USED(ILabel, IconAndTextTextLabel)         \
  SPARE(IElement, LockElement)               \
  SPARE(IElement, BadgeElement)              \
  SPARE(ISpriteImage, BadgeImage)            \
  SPARE(IElement, FueDialogHighlightElement) \
  SPARE(IElement, FueDialogHighlightHighlightElement)
VANTOR_BINDING(FueDialogElements, "ui_fue_dialog", ELEMENTS)
#undef ELEMENTS
