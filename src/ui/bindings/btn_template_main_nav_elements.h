/*
 * Binds `btn_template_main_nav`, where the background and badge are used images; the lock is
 * reached through `LockElement`, as its image is spare.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)    \
  USED(IElement, RootElement)    \
  USED(IButton, MainNavButton)   \
  USED(ISpriteImage, BgImage)    \
  USED(ISpriteImage, BadgeImage) \
  USED(IElement, LockElement)    \
  SPARE(ISpriteImage, LockImage) \
  USED(ILabel, BtnLabel)         \
  SPARE(ISpriteImage, NavDivider1Image)
VANTOR_BINDING(BtnTemplateMainNavElements, "btn_template_main_nav", ELEMENTS)
#undef ELEMENTS
