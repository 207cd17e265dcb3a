#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                     \
  USED(IElement, RootElement)                     \
  USED(IElement, MeterCharElement)                \
  SPARE(ISpriteImage, MeterBgImage)               \
  USED(IElement, MeterDeltaElement)               \
  SPARE(ISpriteImage, MeterDeltaFillImage)        \
  SPARE(ISpriteImage, MeterDeltaGlowImage)        \
  USED(IElement, MeterProgressElement)            \
  SPARE(ISpriteImage, MeterProgressFillImage)     \
  SPARE(ISpriteImage, MeterProgressGlowImage)     \
  SPARE(ISpriteImage, MeterProgressTipImage)      \
  USED(IElement, MeterProgressFullElement)        \
  SPARE(IElement, VfxMeterProgressFullElement)    \
  SPARE(ISpriteImage, MeterProgressFullGlowImage) \
  SPARE(IElement, VfxCoreMidElement)              \
  SPARE(IElement, VfxCoreLeftElement)             \
  SPARE(IElement, VfxCoreRightElement)            \
  SPARE(IElement, VfxGlowMidElement)              \
  SPARE(IElement, VfxGlowLeftElement)             \
  SPARE(IElement, VfxGlowRightElement)            \
  SPARE(IElement, VfxFlareElement)                \
  SPARE(IElement, MeterDeltaFullElement)          \
  SPARE(ISpriteImage, FullOuterGlowImage)         \
  SPARE(ISpriteImage, FullHighlightImage)         \
  SPARE(ISpriteImage, FullInnerGlowImage)         \
  SPARE(IElement, VfxXpBurstElement)              \
  SPARE(IElement, BurstDotsMidElement)            \
  SPARE(IElement, BurstDotsLeftElement)           \
  SPARE(IElement, BurstDotsRightElement)          \
  SPARE(IElement, BurstDotsCapLeftElement)        \
  SPARE(IElement, BurstDotsCapRightElement)
VANTOR_BINDING(TemplateMeterCharElements, "ui_template_meter_char", ELEMENTS)
#undef ELEMENTS
