#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                   \
  USED(IElement, RootElement)                   \
  USED(IElement, FueDialogElement)              \
  SPARE(ISpriteImage, TapToContinueGlowImage)   \
  USED(ILabel, TapToContinueLabel)              \
  SPARE(IElement, ContainerElement)             \
  SPARE(ISpriteImage, ContainerOuterGlowImage)  \
  SPARE(ISpriteImage, ContainerStrokeImage)     \
  SPARE(ISpriteImage, ContainerImage)           \
  SPARE(ISpriteImage, ContainerGlowImage)       \
  SPARE(ISpriteImage, ContainerInnerGlowImage)  \
  USED(ILabel, BodyLabel)                       \
  SPARE(IElement, TitleElement)                 \
  SPARE(ISpriteImage, ContainerTitleBgBarImage) \
  SPARE(ISpriteImage, ContainerTitleBgImage)    \
  USED(ILabel, TitleLabel)                      \
  SPARE(IElement, ThumbElement)                 \
  SPARE(ISpriteImage, ThumbGlowImage)           \
  SPARE(ISpriteImage, ThumbGlowEdgeImage)       \
  SPARE(ISpriteImage, ThumbStrokeImage)         \
  SPARE(ISpriteImage, ThumbFillImage)           \
  SPARE(ISpriteImage, ThumbMaskImage)           \
  USED(ISpriteImage, ThumbImage)
VANTOR_BINDING(FueTextDialogElements, "ui_fue_text_dialog", ELEMENTS)
#undef ELEMENTS
