#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                                      \
  USED(IElement, RootElement)                                      \
  USED(IButton, CurrencyLargeButton)                               \
  SPARE(ISpriteImage, IconCurrencyBackerImage)                     \
  USED(ISpriteImage, IconCurrencyLargeImage)                       \
  SPARE(IElement, VfxHardElement)                                  \
  SPARE(IElement, CurrencyLargeVfxHardSpinGlowElement)             \
  SPARE(IElement, CurrencyLargeVfxHardSpinDustElement)             \
  SPARE(IElement, CurrencyLargeVfxHardSpinElement)                 \
  SPARE(IElement, CurrencyLargeVfxHardSpinSupplementElement)       \
  SPARE(IElement, CurrencyLargeVfxHardFlashCoreElement)            \
  SPARE(IElement, CurrencyLargeVfxHardFlashCoreBurstElement)       \
  SPARE(IElement, CurrencyLargeVfxHardFlashBangElement)            \
  SPARE(IElement, CurrencyLargeVfxHardFlashGasElement)             \
  SPARE(IElement, CurrencyLargeVfxHardFlashElectricElement)        \
  SPARE(IElement, CurrencyLargeVfxHardBurstDotsPrimaryElement)     \
  SPARE(IElement, CurrencyLargeVfxHardBurstDotsSecondaryElement)   \
  SPARE(IElement, CurrencyLargeVfxHardBurstSmokeElement)           \
  SPARE(IElement, VfxSoftElement)                                  \
  SPARE(IElement, CurrencyLargeVfxSoftSpinGlowElement)             \
  SPARE(IElement, CurrencyLargeVfxSoftSpinDustElement)             \
  SPARE(IElement, CurrencyLargeVfxSoftSpinRaysElement)             \
  SPARE(IElement, CurrencyLargeVfxSoftSpinElement)                 \
  SPARE(IElement, CurrencyLargeVfxSoftSpinSupplementElement)       \
  SPARE(IElement, CurrencyLargeVfxSoftCenterPulseElement)          \
  SPARE(IElement, CurrencyLargeVfxSoftFlashCoreElement)            \
  SPARE(IElement, CurrencyLargeVfxSoftFlashCoreBurstElement)       \
  SPARE(IElement, CurrencyLargeVfxSoftFlashBangElement)            \
  SPARE(IElement, CurrencyLargeVfxSoftBurstDotsPrimaryElement)     \
  SPARE(IElement, CurrencyLargeVfxSoftBurstSmokeElement)           \
  SPARE(IElement, CurrencyLargeVfxSoftFlashGasElement)             \
  SPARE(IElement, CurrencyLargeVfxSoftFlashElectricElement)        \
  SPARE(IElement, CurrencyLargeVfxSoftBurstDotsSecondaryElement)   \
  SPARE(IElement, VfxPvpElement)                                   \
  SPARE(IElement, CurrencyLargeVfxPvpSpinGlowElement)              \
  SPARE(IElement, CurrencyLargeVfxPvpSpinDustElement)              \
  SPARE(IElement, CurrencyLargeVfxPvpSpinRaysElement)              \
  SPARE(IElement, CurrencyLargeVfxPvpSpinElement)                  \
  SPARE(IElement, CurrencyLargeVfxPvpSpinSupplementElement)        \
  SPARE(IElement, CurrencyLargeVfxPvpCenterPulseElement)           \
  SPARE(IElement, CurrencyLargeVfxPvpFlashCoreElement)             \
  SPARE(IElement, CurrencyLargeVfxPvpFlashCoreBurstElement)        \
  SPARE(IElement, CurrencyLargeVfxPvpFlashGasElement)              \
  SPARE(IElement, CurrencyLargeVfxPvpFlashElectricElement)         \
  SPARE(IElement, CurrencyLargeVfxPvpFlashBangElement)             \
  SPARE(IElement, CurrencyLargeVfxPvpBurstDotsPrimaryElement)      \
  SPARE(IElement, CurrencyLargeVfxPvpBurstDotsSecondaryElement)    \
  SPARE(IElement, CurrencyLargeVfxPvpBurstSmokeElement)            \
  SPARE(IElement, VfxEnergyElement)                                \
  SPARE(IElement, CurrencyLargeVfxEnergySpinGlowElement)           \
  SPARE(IElement, CurrencyLargeVfxEnergySpinDustElement)           \
  SPARE(IElement, CurrencyLargeVfxEnergySpinRaysElement)           \
  SPARE(IElement, CurrencyLargeVfxEnergySpinElement)               \
  SPARE(IElement, CurrencyLargeVfxEnergySpinSupplementElement)     \
  SPARE(IElement, CurrencyLargeVfxEnergyCenterPulseElement)        \
  SPARE(IElement, CurrencyLargeVfxEnergyFlashCoreElement)          \
  SPARE(IElement, CurrencyLargeVfxEnergyFlashCoreBurstElement)     \
  SPARE(IElement, CurrencyLargeVfxEnergyFlashBangElement)          \
  SPARE(IElement, CurrencyLargeVfxEnergyFlashGasElement)           \
  SPARE(IElement, CurrencyLargeVfxEnergyFlashElectricElement)      \
  SPARE(IElement, CurrencyLargeVfxEnergyBurstDotsPrimaryElement)   \
  SPARE(IElement, CurrencyLargeVfxEnergyBurstDotsSecondaryElement) \
  SPARE(IElement, CurrencyLargeVfxEnergyBurstSmokeElement)         \
  USED(ILabel, CurrencyLargeLabel)                                 \
  USED(IElement, TimerElement)                                     \
  SPARE(ISpriteImage, TimerBgImage)                                \
  USED(ILabel, TimerLabel)
VANTOR_BINDING(TemplateCurrencyLargeElements, "ui_template_currency_large", ELEMENTS)
#undef ELEMENTS
