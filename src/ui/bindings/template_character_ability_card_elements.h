#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                     \
  USED(IElement, RootElement)                     \
  USED(IButton, AbilityCardButton)                \
  SPARE(ISpriteImage, CardBgImage)                \
  USED(IElement, AbilityElement)                  \
  USED(ISpriteImage, AbilityImage)                \
  USED(ILabel, AbilityTierLabel)                  \
  USED(ILabel, AbilityTitleLabel)                 \
  USED(IListBox, StatusEffectsListBox)            \
  USED(IElement, AbilityLockedElement)            \
  USED(ISpriteImage, AbilityLockedImage)          \
  USED(ISpriteImage, IconLockedImage)             \
  USED(ILabel, AbilityRequirementLabel)           \
  USED(IElement, AbilityUpgradeReturnElement)     \
  SPARE(IElement, VfxAbilityUpgradeReturnElement) \
  SPARE(IElement, FlashCoreElement)               \
  SPARE(IElement, FlashCoreBurstElement)          \
  SPARE(IElement, FlashBangElement)               \
  SPARE(IElement, FlashGasElement)                \
  SPARE(IElement, FlashElectricElement)           \
  SPARE(IElement, BurstDotsSoftConstantElement)   \
  SPARE(IElement, BurstDotsPrimaryElement)        \
  SPARE(IElement, BurstDotsSecondaryElement)      \
  SPARE(IElement, BurstDotsWhiteElement)          \
  SPARE(IElement, BurstDotsBlinkElement)          \
  SPARE(IElement, BurstSmokeElement)              \
  SPARE(IElement, LoopGlowElement)                \
  SPARE(IElement, LoopRaysElement)                \
  SPARE(IElement, LoopDustElement)
VANTOR_BINDING(TemplateCharacterAbilityCardElements, "ui_template_character_ability_card", ELEMENTS)
#undef ELEMENTS
