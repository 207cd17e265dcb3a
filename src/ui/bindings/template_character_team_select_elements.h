#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                      \
  USED(IElement, RootElement)                      \
  SPARE(IButton, CharacterTeamSelectButton)        \
  SPARE(IElement, CharBgLockedElement)             \
  SPARE(ISpriteImage, BgLockedImage)               \
  SPARE(IElement, CharBgUnlockedElement)           \
  SPARE(ISpriteImage, BgUnlockedImage)             \
  SPARE(IElement, CharPortraitElement)             \
  SPARE(ISpriteImage, MemberFatiguedImage)         \
  SPARE(ISpriteImage, CircleShineImage)            \
  SPARE(ISpriteImage, CharImage)                   \
  SPARE(IElement, CharRankElement)                 \
  SPARE(ISpriteImage, GradientLinearTopBlackImage) \
  SPARE(IElement, GrdRankStarsElement)             \
  SPARE(IElement, Star1Element)                    \
  SPARE(ISpriteImage, Star1Image)                  \
  SPARE(IElement, Star2Element)                    \
  SPARE(ISpriteImage, Star2Image)                  \
  SPARE(IElement, Star3Element)                    \
  SPARE(ISpriteImage, Star3Image)                  \
  SPARE(IElement, Star4Element)                    \
  SPARE(ISpriteImage, Star4Image)                  \
  SPARE(IElement, Star5Element)                    \
  SPARE(ISpriteImage, Star5Image)                  \
  SPARE(IElement, CharStatsTopElement)             \
  SPARE(ISpriteImage, CharClassImage)              \
  SPARE(ILabel, PowerLabel)                        \
  SPARE(IElement, CharSelectedElement)             \
  SPARE(ISpriteImage, SelectedImage)               \
  SPARE(IElement, BadgeElement)                    \
  SPARE(ISpriteImage, BadgeImage)                  \
  SPARE(ISpriteImage, HighlightImage)
VANTOR_BINDING(TemplateCharacterTeamSelectElements, "ui_template_character_team_select", ELEMENTS)
#undef ELEMENTS
