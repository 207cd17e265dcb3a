#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_meter_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"
#include "ui/bindings/template_squad_portrait_elements.h"

#define ELEMENTS(USED, SPARE)                                              \
  USED(IElement, RootElement)                                              \
  USED(IElement, MatchmakingElement)                                       \
  SPARE(IElement, UiBgElement)                                             \
  SPARE(IElement, BgElement)                                               \
  SPARE(ISpriteImage, BgImage)                                             \
  SPARE(ISpriteImage, ScrimImage)                                          \
  SPARE(IElement, TitleElement)                                            \
  SPARE(ISpriteImage, TitleBgImage)                                        \
  USED(ILabel, MapNameLabel)                                               \
  SPARE(ISpriteImage, TitleLineTopImage)                                   \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                               \
  SPARE(ISpriteImage, TitleLineBotImage)                                   \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                               \
  USED(ILabel, StatusLabel)                                                \
  USED(IElement, SpinnerElement)                                           \
  USED(ITemplate<TemplateMeterElements>, LoadingBarTemplate)               \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnCancelTemplate)           \
  SPARE(ISpriteImage, BgStartImage)                                        \
  SPARE(IElement, Player1Element)                                          \
  SPARE(IElement, Profile1PicElement)                                      \
  SPARE(ISpriteImage, PlayerBgImage)                                       \
  SPARE(IElement, ProfilePic1Element)                                      \
  USED(ITemplate<TemplateProfilePicElements>, Profile1PicTemplate)         \
  USED(ILabel, Profile1NameLabel)                                          \
  SPARE(IElement, TeamPlayer1Element)                                      \
  SPARE(ISpriteImage, BgTeamImage)                                         \
  USED(IListBox, SrcTeamPlayer1ListBox)                                    \
  SPARE(ISpriteImage, TeamPlayerViewport1Image)                            \
  SPARE(IElement, GrdTeamPlayer1Element)                                   \
  SPARE(IElement, SquadPlayerElement)                                      \
  SPARE(ISpriteImage, SquadPlayerBgImage)                                  \
  SPARE(IElement, SquadPlayerPicElement)                                   \
  USED(ITemplate<TemplateSquadPortraitElements>, SquadPlayerPicTemplate)   \
  USED(ILabel, SquadPlayerNameLabel)                                       \
  USED(ILabel, VersusLabel)                                                \
  SPARE(IElement, Player2Element)                                          \
  SPARE(IElement, Profile2PicElement)                                      \
  SPARE(ISpriteImage, OpponentBgImage)                                     \
  SPARE(IElement, ProfilePic2Element)                                      \
  USED(ITemplate<TemplateProfilePicElements>, Profile2PicTemplate)         \
  USED(ILabel, Profile2NameLabel)                                          \
  SPARE(IElement, TeamPlayer2Element)                                      \
  SPARE(ISpriteImage, BgOpponentImage)                                     \
  USED(IListBox, SrcTeamPlayer2ListBox)                                    \
  SPARE(ISpriteImage, TeamPlayerViewport2Image)                            \
  SPARE(IElement, GrdTeamPlayer2Element)                                   \
  SPARE(IElement, SquadOpponentElement)                                    \
  SPARE(ISpriteImage, SquadOpponentBgImage)                                \
  USED(ILabel, SquadOpponentNameLabel)                                     \
  SPARE(IElement, SquadOpponentPicElement)                                 \
  USED(ITemplate<TemplateSquadPortraitElements>, SquadOpponentPicTemplate) \
  USED(IElement, ConnectionMessageElement)                                 \
  SPARE(ISpriteImage, AlertImage)                                          \
  USED(ILabel, ImpactLabel)
VANTOR_BINDING(MatchmakingElements, "ui_matchmaking", ELEMENTS)
#undef ELEMENTS
