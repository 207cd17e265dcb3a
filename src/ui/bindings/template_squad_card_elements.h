/*
 * Declares the squad card binding, a flat list without nested templates that
 * TemplateSquadRowElements embeds as its card. Six entries go through USED: the root, the card
 * element, its button, the portrait, the glow and the class image. The rest, largely stroke
 * images, are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The stroke glow is four sides of three SPARE images, twelve in all. The inner gradients for top
   and bottom both end in CardStrokeGlowTopInnerGradientImage, and just the longer prefix with Top
   or Bot keeps the two names apart, so shortening both would make them clash. */
#define ELEMENTS(USED, SPARE)                                                        \
  USED(IElement, RootElement)                                                        \
  USED(IElement, TemplateSquadCardElement)                                           \
  USED(IButton, SquadCardButton)                                                     \
  SPARE(ISpriteImage, CharBgUnlockedImage)                                           \
  SPARE(ISpriteImage, CharPortraitImage)                                             \
  USED(ISpriteImage, PortraitImage)                                                  \
  SPARE(ISpriteImage, CardStrokeImage)                                               \
  SPARE(ISpriteImage, SquadCardSelectedImage)                                        \
  SPARE(ISpriteImage, SquadCardSelectedSelectedImage)                                \
  SPARE(ISpriteImage, CardStrokeGlowTopImage)                                        \
  SPARE(ISpriteImage, SquadCardCardStrokeGlowTopCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowTopInnerImage)                                   \
  SPARE(ISpriteImage, CardStrokeGlowBotImage)                                        \
  SPARE(ISpriteImage, SquadCardCardStrokeGlowBotCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowBotInnerImage)                                   \
  SPARE(ISpriteImage, CardStrokeGlowRightImage)                                      \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerGradientImage)                         \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerImage)                                 \
  SPARE(ISpriteImage, CardStrokeGlowLeftImage)                                       \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerGradientImage)                          \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerImage)                                  \
  USED(ISpriteImage, GlowImage)                                                      \
  SPARE(IElement, CharStatsTopElement)                                               \
  SPARE(ISpriteImage, CharClassRecommendedImage)                                     \
  USED(ISpriteImage, CharClassImage)
/* The type name is also the ITemplate argument in TemplateSquadRowElements, so a rename has to be
   made in both places. */
VANTOR_BINDING(TemplateSquadCardElements, "ui_template_squad_card", ELEMENTS)
#undef ELEMENTS
