/*
 * Pairs the entries of TemplateRewardHDescElements, in the same order, with a tail of effect
 * elements. One shared entry differs: UiDivRewardHDescElement goes through USED here but through
 * SPARE in the plain list, so the two lists are not interchangeable.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_reward_elements.h"

/* The effect entries start at VfxRewardElement and are SPARE down to the last one,
   LoopDustElement. That last entry has no trailing backslash, so adding another below it means
   giving it a backslash first. */
#define ELEMENTS(USED, SPARE)                             \
  USED(IElement, RootElement)                             \
  USED(IElement, UiDivRewardHDescElement)                 \
  SPARE(IButton, RewardButton)                            \
  USED(ITemplate<TemplateRewardElements>, RewardTemplate) \
  SPARE(IButton, RewardTextButton)                        \
  USED(ILabel, RewardLabelLabel)                          \
  USED(ILabel, RewardCountLabel)                          \
  SPARE(IElement, VfxRewardElement)                       \
  SPARE(IElement, FlashCoreElement)                       \
  SPARE(IElement, FlashCoreBurstElement)                  \
  SPARE(IElement, FlashBangElement)                       \
  SPARE(IElement, FlashGasElement)                        \
  SPARE(IElement, FlashElectricElement)                   \
  SPARE(IElement, BurstDotsSoftConstantElement)           \
  SPARE(IElement, BurstDotsPrimaryElement)                \
  SPARE(IElement, BurstDotsSecondaryElement)              \
  SPARE(IElement, BurstDotsWhiteElement)                  \
  SPARE(IElement, BurstDotsBlinkElement)                  \
  SPARE(IElement, BurstSmokeElement)                      \
  SPARE(IElement, LoopGlowElement)                        \
  SPARE(IElement, LoopRaysElement)                        \
  SPARE(IElement, LoopDustElement)
VANTOR_BINDING(TemplateRewardHDescVfxElements, "ui_template_reward_h_desc_vfx", ELEMENTS)
#undef ELEMENTS
