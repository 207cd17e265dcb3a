#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_info_elements.h"

#define ELEMENTS(USED, SPARE)                                     \
  USED(IElement, RootElement)                                     \
  SPARE(IElement, FriendlyBattleElement)                          \
  SPARE(ISpriteImage, FriendlyBgImage)                            \
  SPARE(IElement, FriendlyDetailsElement)                         \
  SPARE(IElement, FriendlyMessageElement)                         \
  SPARE(IElement, FriendlyMessageTopElement)                      \
  SPARE(IElement, FriendlyStatusElement)                          \
  SPARE(ILabel, StatusLabel)                                      \
  SPARE(ITemplate<BtnTemplateInfoElements>, FriendlyInfoTemplate) \
  SPARE(IElement, FriendlyTimeElement)                            \
  SPARE(ILabel, FriendlyTimeStampLabel)                           \
  SPARE(IElement, FriendlyMatchupElement)                         \
  SPARE(IElement, BattleElement)                                  \
  SPARE(IElement, PlayersElement)                                 \
  SPARE(ISpriteImage, PlayerBgImage)                              \
  SPARE(ISpriteImage, RivalBgImage)                               \
  SPARE(IElement, Player1Element)                                 \
  SPARE(IElement, Player1InfoElement)                             \
  SPARE(ILabel, Player1NameLabel)                                 \
  SPARE(ILabel, Player1PointsLabel)                               \
  SPARE(IElement, Player1PicParentElement)                        \
  SPARE(ISpriteImage, Player1PicImage)                            \
  SPARE(ISpriteImage, Player1AvatarImage)                         \
  SPARE(ISpriteImage, Player1PicStrokeImage)                      \
  SPARE(ILabel, VsLabel)                                          \
  SPARE(IElement, Player2Element)                                 \
  SPARE(IElement, Player2PicParentElement)                        \
  SPARE(ISpriteImage, Player2PicImage)                            \
  SPARE(ISpriteImage, Player2AvatarImage)                         \
  SPARE(ISpriteImage, Player2PicStrokeImage)                      \
  SPARE(IElement, Player2InfoElement)                             \
  SPARE(ILabel, Player2NameLabel)                                 \
  SPARE(ILabel, Player2PointsLabel)
VANTOR_BINDING(TemplateAllianceFriendlyBattleElements, "ui_template_alliance_friendly_battle",
               ELEMENTS)
#undef ELEMENTS
