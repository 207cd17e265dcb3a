/*
 * Binds the `ui_battle_end_pve` layout, the result screen with one character, its XP, four team
 * statistics and a reward list, to the class `BattleEndPveElements`. The table holds the artwork
 * for defeat and for victory side by side, all of it as `SPARE` rows, while the texts, the XP bar
 * and the reward list are `USED`. Part of the title comes from `BATTLE_END_TITLE_SHINE`, a row
 * list which the PvP result screen includes as well, so a change to that macro reaches both
 * classes.
 */
#pragma once

#include "ui/bindings/battle_end_title_shine.h"
#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_meter_char_elements.h"

/* `BATTLE_END_TITLE_SHINE(SPARE)` passes the callback on, so its rows land in this table as if
   written here; it gets no `USED` and must not clash with the names around it. Path prefixes keep
   repeated names apart: the info and stats blocks both have a `TitleBg`, which gives
   `BattleEndPveInfoTitleBgImage` and `BattleEndPveStatsTitleTitleBgImage`. `CharFullImage` is the
   one `ITextureImage` among sprite images, and the shared suffix `Image` does not show that. Each
   statistic from 1 to 4 has a description label and a value label. */
#define ELEMENTS(USED, SPARE)                                      \
  USED(IElement, RootElement)                                      \
  USED(IElement, BattleEndPveElement)                              \
  SPARE(IElement, BgElement)                                       \
  SPARE(ISpriteImage, BgTeamSelectImage)                           \
  SPARE(IElement, BgTeamSelectColumnElement)                       \
  SPARE(ISpriteImage, ColumnTopImage)                              \
  SPARE(ISpriteImage, ColumnLeftImage)                             \
  SPARE(ISpriteImage, PlatformImage)                               \
  SPARE(ISpriteImage, BgDefeatImage)                               \
  SPARE(ISpriteImage, BgVictoryImage)                              \
  SPARE(ISpriteImage, BgGlowCoolImage)                             \
  SPARE(ISpriteImage, BgGlowWarmImage)                             \
  USED(ITextureImage, CharFullImage)                               \
  SPARE(IElement, VfxEnviroDefeatElement)                          \
  SPARE(IElement, BattleEndPveVfxEnviroDefeatCoreGlowElement)      \
  SPARE(IElement, BattleEndPveVfxEnviroDefeatDustElement)          \
  SPARE(IElement, BattleEndPveVfxEnviroDefeatDustLargeElement)     \
  SPARE(IElement, VfxEnviroVictoryElement)                         \
  SPARE(IElement, BattleEndPveVfxEnviroVictoryCoreGlowElement)     \
  SPARE(IElement, BattleEndPveVfxEnviroVictoryDustElement)         \
  SPARE(IElement, BattleEndPveVfxEnviroVictoryDustLargeElement)    \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate) \
  USED(IElement, InfoElement)                                      \
  SPARE(ISpriteImage, BattleEndPveInfoTitleBgImage)                \
  SPARE(IElement, NameElement)                                     \
  USED(ILabel, CharNameLabel)                                      \
  SPARE(IElement, XpElement)                                       \
  SPARE(ISpriteImage, XpBgImage)                                   \
  USED(ITemplate<TemplateMeterCharElements>, XpBarTemplate)        \
  USED(ILabel, LevelLabel)                                         \
  USED(ILabel, XpLabel)                                            \
  USED(IElement, TextFlyupElement)                                 \
  USED(ILabel, TextFlyupLabel)                                     \
  SPARE(IElement, StatsElement)                                    \
  USED(ILabel, MapLabel)                                           \
  SPARE(IElement, TitleElement)                                    \
  SPARE(ISpriteImage, BattleEndPveStatsTitleTitleBgImage)          \
  USED(ILabel, TitleLabel)                                         \
  SPARE(ISpriteImage, TitleLineBotImage)                           \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                       \
  SPARE(ISpriteImage, TitleLineTopImage)                           \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                       \
  BATTLE_END_TITLE_SHINE(SPARE)                                    \
  SPARE(IElement, TeamStatsElement)                                \
  SPARE(IElement, SimElement)                                      \
  USED(ILabel, SimLabel)                                           \
  SPARE(IElement, TeamStats1Element)                               \
  USED(ILabel, TeamStat1DescLabel)                                 \
  USED(ILabel, TeamStat1ValueLabel)                                \
  SPARE(IElement, TeamStats2Element)                               \
  USED(ILabel, TeamStat2DescLabel)                                 \
  USED(ILabel, TeamStat2ValueLabel)                                \
  SPARE(IElement, TeamStats3Element)                               \
  USED(ILabel, TeamStat3DescLabel)                                 \
  USED(ILabel, TeamStat3ValueLabel)                                \
  SPARE(IElement, TeamStats4Element)                               \
  USED(ILabel, TeamStat4DescLabel)                                 \
  USED(ILabel, TeamStat4ValueLabel)                                \
  SPARE(IElement, RewardElement)                                   \
  SPARE(IElement, RewardTitleElement)                              \
  SPARE(ISpriteImage, RewardBgImage)                               \
  USED(ILabel, RewardTitleLabel)                                   \
  USED(IListBox, EndRewardsListBox)
/* `BATTLE_END_TITLE_SHINE` is expanded only when the table is, so its header must be included
   before this line. */
VANTOR_BINDING(BattleEndPveElements, "ui_battle_end_pve", ELEMENTS)
#undef ELEMENTS
