#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                                                            \
  USED(IElement, RootElement)                                                            \
  SPARE(IElement, TemplateCharacterCardElement)                                          \
  SPARE(IButton, CharacterCardButton)                                                    \
  SPARE(ISpriteImage, CharBgUnlockedImage)                                               \
  SPARE(IElement, PanelGradientElement)                                                  \
  SPARE(ISpriteImage, MaskImage)                                                         \
  SPARE(ISpriteImage, PanelGradient1Image)                                               \
  SPARE(ISpriteImage, PanelGradient2Image)                                               \
  SPARE(ISpriteImage, CardStrokeImage)                                                   \
  SPARE(ISpriteImage, CharacterCardSelectedImage)                                        \
  SPARE(ISpriteImage, CharacterCardSelectedSelectedImage)                                \
  SPARE(ISpriteImage, CardStrokeGlowTopImage)                                            \
  SPARE(ISpriteImage, CharacterCardCardStrokeGlowTopCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowTopInnerImage)                                       \
  SPARE(ISpriteImage, CardStrokeGlowBotImage)                                            \
  SPARE(ISpriteImage, CharacterCardCardStrokeGlowBotCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowBotInnerImage)                                       \
  SPARE(ISpriteImage, CardStrokeGlowRightImage)                                          \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerGradientImage)                             \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerImage)                                     \
  SPARE(ISpriteImage, CardStrokeGlowLeftImage)                                           \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerGradientImage)                              \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerImage)                                      \
  SPARE(IElement, RivalElement)                                                          \
  SPARE(ISpriteImage, RivalBgImage)                                                      \
  SPARE(ILabel, RivalLabel)                                                              \
  SPARE(ISpriteImage, GlowImage)
VANTOR_BINDING(TemplateCharacterCardEmptyElements, "ui_template_character_card_empty", ELEMENTS)
#undef ELEMENTS
