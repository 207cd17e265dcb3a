#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/template_profile_pic_small_elements.h"

#define ELEMENTS(USED, SPARE)                                          \
  USED(IElement, RootElement)                                          \
  SPARE(IElement, PvpLadderListitemElement)                            \
  USED(ISpriteImage, HighlightImage)                                   \
  USED(ILabel, RankLabel)                                              \
  USED(ITemplate<TemplateProfilePicSmallElements>, ProfilePicTemplate) \
  USED(ILabel, NameLabel)                                              \
  SPARE(ISpriteImage, LinebreakImage)                                  \
  SPARE(IElement, MedalsElement)                                       \
  SPARE(ISpriteImage, MedalImage)                                      \
  USED(ILabel, PointsLabel)
VANTOR_BINDING(TemplatePvpLadderListItemElements, "ui_template_pvp_ladder_listItem", ELEMENTS)
#undef ELEMENTS
