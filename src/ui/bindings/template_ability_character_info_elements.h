/*
 * Declares the binding for the ability panel in the character info UI, with the ability's level,
 * icon, type, title, description and status effects.
 */
#pragma once

#include "ui/bindings/binding.h"

/* All five texts and the icon are USED, as are the root, InfoElement and the status effect list
   box; the backgrounds and the remaining containers are SPARE. */
#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IElement, AbilityCharacterInfoElement) \
  USED(IElement, InfoElement)                  \
  SPARE(ISpriteImage, AbilityBgImage)          \
  SPARE(ISpriteImage, AbilityBgTopImage)       \
  USED(ILabel, AbilityLevelLabel)              \
  USED(ISpriteImage, AbilityIconImage)         \
  USED(ILabel, AbilityTypeLabel)               \
  SPARE(IElement, ItemElement)                 \
  USED(IListBox, StatusEffectsListBox)         \
  SPARE(IElement, TitleElement)                \
  USED(ILabel, AbilityTitleLabel)              \
  USED(ILabel, AbilityDescriptionLabel)
VANTOR_BINDING(TemplateAbilityCharacterInfoElements, "ui_template_ability_character_info", ELEMENTS)
#undef ELEMENTS
