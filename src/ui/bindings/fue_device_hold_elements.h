#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"

#define ELEMENTS(USED, SPARE)                    \
  USED(ISpriteImage, RootImage)                  \
  SPARE(ISpriteImage, FueDeviceHoldImage)        \
  SPARE(ISpriteImage, BgImageImage)              \
  USED(ILabel, InstructionsCenterLabel)          \
  SPARE(IElement, DeviceElement)                 \
  SPARE(ISpriteImage, DeviceBgImage)             \
  SPARE(ISpriteImage, ThumbstickImage)           \
  SPARE(ISpriteImage, CircleImage)               \
  SPARE(ISpriteImage, CircleInnerImage)          \
  SPARE(ISpriteImage, DeviceTriggerImage)        \
  SPARE(ISpriteImage, DeviceTriggerTriggerImage) \
  SPARE(ISpriteImage, ButtonRimLargeImage)       \
  SPARE(ISpriteImage, WeaponIconImage)           \
  SPARE(ISpriteImage, HandLeftImage)             \
  SPARE(ISpriteImage, HandRightImage)            \
  SPARE(ISpriteImage, CornerLeftImage)           \
  SPARE(ISpriteImage, TopImage)                  \
  SPARE(ISpriteImage, BottomImage)               \
  SPARE(ISpriteImage, LeftImage)                 \
  SPARE(ISpriteImage, RightImage)                \
  SPARE(ISpriteImage, CornerRightImage)          \
  USED(ILabel, InstructionsLeftLabel)            \
  USED(ILabel, InstructionsRightLabel)           \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate)
VANTOR_BINDING(FueDeviceHoldElements, "ui_fue_device_hold", ELEMENTS)
#undef ELEMENTS
