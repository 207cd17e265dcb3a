/*
 * Binds the `ui_battle_countdown_intro` layout to `BattleCountdownIntroElements`, a countdown with
 * a description.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The digits 3, 2 and 1 have a `USED` label each, listed in countdown order, whereas the single
   `CountLabel` is `SPARE`. */
#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  USED(IElement, CountdownElement)         \
  SPARE(IElement, TopElement)              \
  SPARE(ISpriteImage, GlowImage)           \
  SPARE(ISpriteImage, ScrimImage)          \
  USED(ILabel, DescriptionLabel)           \
  SPARE(ILabel, CountLabel)                \
  SPARE(ISpriteImage, LineglowTopImage)    \
  SPARE(ISpriteImage, LineglowBottomImage) \
  SPARE(ISpriteImage, LineTopImage)        \
  SPARE(ISpriteImage, LineBottomImage)     \
  USED(ILabel, Number3Label)               \
  USED(ILabel, Number2Label)               \
  USED(ILabel, Number1Label)
VANTOR_BINDING(BattleCountdownIntroElements, "ui_battle_countdown_intro", ELEMENTS)
#undef ELEMENTS
