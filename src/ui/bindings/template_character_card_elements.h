#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_meter_char_elements.h"

#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  USED(IElement, TemplateCharacterCardElement)                 \
  USED(IButton, CharacterCardButton)                           \
  USED(ISpriteImage, BgImage)                                  \
  USED(IElement, CharNameElement)                              \
  SPARE(ISpriteImage, CharNameBgImage)                         \
  USED(ILabel, CharNameLabel)                                  \
  SPARE(ISpriteImage, CharPortraitImage)                       \
  USED(ISpriteImage, PortraitImage)                            \
  SPARE(IElement, PanelGradientElement)                        \
  SPARE(ISpriteImage, MaskImage)                               \
  SPARE(ISpriteImage, PanelGradient1Image)                     \
  SPARE(ISpriteImage, PanelGradient2Image)                     \
  USED(IElement, CharStatsTopElement)                          \
  USED(ILabel, PowerLabel)                                     \
  USED(ITemplate<TemplateMeterCharElements>, ProgressTemplate) \
  USED(ISpriteImage, BorderImage)                              \
  SPARE(ISpriteImage, CharacterCardSelectedImage)              \
  SPARE(ISpriteImage, CharacterCardSelectedSelectedImage)      \
  USED(IElement, RivalElement)                                 \
  SPARE(ISpriteImage, RivalBgImage)                            \
  USED(ILabel, RivalLabel)                                     \
  SPARE(IElement, BadgeElement)                                \
  SPARE(ISpriteImage, BadgeImage)                              \
  USED(ISpriteImage, GlowImage)                                \
  USED(IElement, CharRankElement)                              \
  USED(ISpriteImage, CharClassGlowImage)                       \
  USED(ISpriteImage, CharClassImage)                           \
  SPARE(ISpriteImage, CharClassRecommendedImage)               \
  USED(ILabel, ShardProgressLabel)                             \
  USED(IElement, RivalTopElement)                              \
  SPARE(ISpriteImage, RivalBgTopImage)                         \
  USED(ILabel, RivalTopLabel)                                  \
  SPARE(ISpriteImage, SelectedCheckImage)
VANTOR_BINDING(TemplateCharacterCardElements, "ui_template_character_card", ELEMENTS)
#undef ELEMENTS
