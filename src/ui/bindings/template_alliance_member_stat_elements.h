#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                \
  USED(IElement, RootElement)                \
  SPARE(IElement, AllianceMemberStatElement) \
  SPARE(IElement, StatCountElement)          \
  SPARE(ISpriteImage, StatImage)             \
  USED(ILabel, StatCountLabel)
VANTOR_BINDING(TemplateAllianceMemberStatElements, "ui_template_alliance_member_stat", ELEMENTS)
#undef ELEMENTS
