/*
 * Binds the `ui_battle_end_pvp` layout, the result screen for two sides of three characters each,
 * to the class `BattleEndPvpElements`. The table runs through the title, the cards of the own team
 * and of the opponents, the statistics of both sides and the rewards. Cards and profile pictures
 * are nested bindings, but the XP bars of the own team are spelled out row by row, with one `USED`
 * element for the progress and one for the delta. Opponent cards have no XP rows.
 */
#pragma once

#include "ui/bindings/battle_end_title_shine.h"
#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/* The digits in the names need care. A long name spells the path, so the digit after `TeamMember`
   tells the card: `TeamCardsTeamMember2Xp2XpStats3Level3Label` is the level of member 2, and
   member 3 has `TeamCardsTeamMember3Xp3XpStats3Level3Label`. Member 1 has the short `Level1Label`,
   and there is no `Level2Label`. `Profile2PicTemplate` stands beside `PlayerNameLabel`,
   `Profile1PicTemplate` beside `OpponentNameLabel`. Statistic 3 has a value label but no
   description label on either side. Rows wrapped over several lines are still one call, as line
   breaks between macro arguments count as plain space. */
#define ELEMENTS(USED, SPARE)                                                                      \
  USED(IElement, RootElement)                                                                      \
  USED(IElement, BattleEndPvpElement)                                                              \
  SPARE(IElement, BgElement)                                                                       \
  SPARE(ISpriteImage, BgImage)                                                                     \
  SPARE(ISpriteImage, BgDefeatImage)                                                               \
  SPARE(ISpriteImage, BgVictoryImage)                                                              \
  SPARE(ISpriteImage, BgGlowCoolImage)                                                             \
  SPARE(ISpriteImage, BgGlowWarmImage)                                                             \
  SPARE(ISpriteImage, BgBottomImage)                                                               \
  SPARE(IElement, VfxEnviroVictoryElement)                                                         \
  SPARE(IElement, BgVfxEnviroVictoryCoreGlowElement)                                               \
  SPARE(IElement, BgVfxEnviroVictoryDustTopElement)                                                \
  SPARE(IElement, BgVfxEnviroVictoryDustLargeTopElement)                                           \
  SPARE(IElement, BgVfxEnviroVictoryDustMidElement)                                                \
  SPARE(IElement, BgVfxEnviroVictoryDustLargeMidElement)                                           \
  SPARE(IElement, VfxEnviroDefeatElement)                                                          \
  SPARE(IElement, BgVfxEnviroDefeatCoreGlowElement)                                                \
  SPARE(IElement, BgVfxEnviroDefeatDustTopElement)                                                 \
  SPARE(IElement, BgVfxEnviroDefeatDustLargeTopElement)                                            \
  SPARE(IElement, BgVfxEnviroDefeatDustMidElement)                                                 \
  SPARE(IElement, BgVfxEnviroDefeatDustLargeMidElement)                                            \
  SPARE(IElement, ResultsElement)                                                                  \
  SPARE(IElement, TitleElement)                                                                    \
  SPARE(ISpriteImage, TitleBgImage)                                                                \
  USED(ILabel, TitleLabel)                                                                         \
  BATTLE_END_TITLE_SHINE(SPARE)                                                                    \
  SPARE(ISpriteImage, TitleLineTopImage)                                                           \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                                                       \
  SPARE(ISpriteImage, TitleLineBotImage)                                                           \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                                                       \
  SPARE(IElement, TeamsElement)                                                                    \
  SPARE(IElement, TeamsBgElement)                                                                  \
  SPARE(ISpriteImage, TeamBgLeftImage)                                                             \
  SPARE(ISpriteImage, TeamBgRightImage)                                                            \
  SPARE(IElement, TeamCardsElement)                                                                \
  SPARE(IElement, TeamMember1Element)                                                              \
  USED(ITemplate<TemplateCharacterCardElements>, ImgMember1Template)                               \
  SPARE(IElement, Xp1Element)                                                                      \
  SPARE(IElement, XpBar1Element)                                                                   \
  SPARE(ISpriteImage, XpBg1Image)                                                                  \
  USED(IElement, XpProgressBarDelta1Element)                                                       \
  SPARE(ISpriteImage, XpProgressBarFillDelta1Image)                                                \
  SPARE(ISpriteImage, XpProgressBarGlowDelta1Image)                                                \
  USED(IElement, XpProgressBar1Element)                                                            \
  SPARE(ISpriteImage, XpProgressBarFill1Image)                                                     \
  SPARE(ISpriteImage, XpProgressBarGlow1Image)                                                     \
  SPARE(ISpriteImage, XpIcon1Image)                                                                \
  USED(IElement, TextFlyup1Element)                                                                \
  USED(ILabel, TeamCardsTeamMember1Xp1XpBar1TextFlyup1TextFlyupLabel)                              \
  SPARE(IElement, XpStats1Element)                                                                 \
  USED(ILabel, Level1Label)                                                                        \
  USED(ILabel, Xp1Label)                                                                           \
  SPARE(IElement, TeamMember2Element)                                                              \
  USED(ITemplate<TemplateCharacterCardElements>, ImgMember2Template)                               \
  SPARE(IElement, Xp2Element)                                                                      \
  SPARE(IElement, XpBar2Element)                                                                   \
  SPARE(ISpriteImage, XpBg2Image)                                                                  \
  USED(IElement, XpProgressBarDelta2Element)                                                       \
  SPARE(ISpriteImage, XpProgressBarFillDelta2Image)                                                \
  SPARE(ISpriteImage, XpProgressBarGlowDelta2Image)                                                \
  USED(IElement, XpProgressBar2Element)                                                            \
  SPARE(ISpriteImage, XpProgressBarFill2Image)                                                     \
  SPARE(ISpriteImage, XpProgressBarGlow2Image)                                                     \
  SPARE(ISpriteImage, XpIcon2Image)                                                                \
  USED(IElement, TextFlyup2Element)                                                                \
  USED(ILabel, TeamCardsTeamMember2Xp2XpBar2TextFlyup2TextFlyupLabel)                              \
  SPARE(IElement, TeamCardsTeamMember2Xp2XpStats3Element)                                          \
  USED(ILabel, TeamCardsTeamMember2Xp2XpStats3Level3Label)                                         \
  USED(ILabel, TeamCardsTeamMember2Xp2XpStats3Xp3Label)                                            \
  SPARE(IElement, TeamMember3Element)                                                              \
  USED(ITemplate<TemplateCharacterCardElements>, ImgMember3Template)                               \
  SPARE(IElement, Xp3Element)                                                                      \
  SPARE(IElement, XpBar3Element)                                                                   \
  SPARE(ISpriteImage, XpBg3Image)                                                                  \
  USED(IElement, XpProgressBarDelta3Element)                                                       \
  SPARE(ISpriteImage, XpProgressBarFillDelta3Image)                                                \
  SPARE(ISpriteImage, XpProgressBarGlowDelta3Image)                                                \
  USED(IElement, XpProgressBar3Element)                                                            \
  SPARE(ISpriteImage, XpProgressBarFill3Image)                                                     \
  SPARE(ISpriteImage, XpProgressBarGlow3Image)                                                     \
  SPARE(ISpriteImage, XpIcon3Image)                                                                \
  USED(IElement, TextFlyup3Element)                                                                \
  USED(ILabel, TeamCardsTeamMember3Xp3XpBar3TextFlyup3TextFlyupLabel)                              \
  SPARE(IElement, TeamCardsTeamMember3Xp3XpStats3Element)                                          \
  USED(ILabel, TeamCardsTeamMember3Xp3XpStats3Level3Label)                                         \
  USED(ILabel, TeamCardsTeamMember3Xp3XpStats3Xp3Label)                                            \
  USED(ILabel, VsLabel)                                                                            \
  SPARE(IElement, OpponentCardsElement)                                                            \
  SPARE(IElement, OpponentMember3Element)                                                          \
  USED(ITemplate<TemplateCharacterCardElements>, ImgOpponentMember3Template)                       \
  SPARE(IElement, OpponentMember2Element)                                                          \
  USED(ITemplate<TemplateCharacterCardElements>, ImgOpponentMember2Template)                       \
  SPARE(IElement, OpponentMember1Element)                                                          \
  USED(ITemplate<TemplateCharacterCardElements>, ImgOpponentMember1Template)                       \
  SPARE(IElement, AllstatsElement)                                                                 \
  SPARE(IElement, TeamStatsElement)                                                                \
  SPARE(IElement, TeamStats3Element)                                                               \
  SPARE(ISpriteImage, ScoreBgTeamImage)                                                            \
  USED(ILabel, PlayerNameLabel)                                                                    \
  USED(ITemplate<TemplateProfilePicElements>, Profile2PicTemplate)                                 \
  USED(ILabel, TeamStat3ValueLabel)                                                                \
  SPARE(ISpriteImage, TeamGlowImage)                                                               \
  SPARE(IElement, VfxTeamGlowElement)                                                              \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowFlashCoreElement)                  \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowFlashCoreBurstElement)             \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowFlashBangElement)                  \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowFlashGasElement)                   \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowFlashElectricElement)              \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstDotsSoftConstantElement)      \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstDotsPrimaryElement)           \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstDotsSecondaryElement)         \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstDotsWhiteElement)             \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstDotsBlinkElement)             \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowBurstSmokeElement)                 \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowLoopGlowElement)                   \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowLoopRaysElement)                   \
  SPARE(IElement, AllstatsTeamStatsTeamStats3TeamGlowVfxTeamGlowLoopDustElement)                   \
  SPARE(IElement, PlayerStatsBottomElement)                                                        \
  SPARE(IElement, TeamStats1Element)                                                               \
  SPARE(ISpriteImage, OpponentStatsBgTeam1Image)                                                   \
  USED(ILabel, TeamStat1DescLabel)                                                                 \
  USED(ILabel, TeamStat1ValueLabel)                                                                \
  SPARE(IElement, TeamStats2Element)                                                               \
  SPARE(ISpriteImage, OpponentStatsBgTeam2Image)                                                   \
  USED(ILabel, TeamStat2DescLabel)                                                                 \
  USED(ILabel, TeamStat2ValueLabel)                                                                \
  SPARE(IElement, OpponentStatsElement)                                                            \
  SPARE(IElement, OpponentStats3Element)                                                           \
  SPARE(ISpriteImage, ScoreBgOpponentImage)                                                        \
  USED(ILabel, OpponentStat3ValueLabel)                                                            \
  USED(ITemplate<TemplateProfilePicElements>, Profile1PicTemplate)                                 \
  USED(ILabel, OpponentNameLabel)                                                                  \
  SPARE(ISpriteImage, OpponentGlowImage)                                                           \
  SPARE(IElement, VfxOpponentGlowElement)                                                          \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowFlashCoreElement)  \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowFlashCoreBurstElement)       \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowFlashBangElement)  \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowFlashGasElement)   \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowFlashElectricElement)        \
  SPARE(                                                                                           \
      IElement,                                                                                    \
      AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstDotsSoftConstantElement)  \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstDotsPrimaryElement)     \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstDotsSecondaryElement)   \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstDotsWhiteElement)       \
  SPARE(IElement,                                                                                  \
        AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstDotsBlinkElement)       \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowBurstSmokeElement) \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowLoopGlowElement)   \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowLoopRaysElement)   \
  SPARE(IElement, AllstatsOpponentStatsOpponentStats3OpponentGlowVfxOpponentGlowLoopDustElement)   \
  SPARE(IElement, OpponenetStatsBottomElement)                                                     \
  SPARE(IElement, OpponentStats1Element)                                                           \
  SPARE(ISpriteImage, OpponentStatsBgOpponent1Image)                                               \
  USED(ILabel, OpponentStat1ValueLabel)                                                            \
  USED(ILabel, OpponentStat1DescLabel)                                                             \
  SPARE(IElement, OpponentStats2Element)                                                           \
  SPARE(ISpriteImage, OpponentStatsBgOpponent2Image)                                               \
  USED(ILabel, OpponentStat2ValueLabel)                                                            \
  USED(ILabel, OpponentStat2DescLabel)                                                             \
  SPARE(IElement, RewardElement)                                                                   \
  SPARE(IElement, RewardsTitleElement)                                                             \
  SPARE(ISpriteImage, RewardTitleBgImage)                                                          \
  USED(ILabel, RewardTitleLabel)                                                                   \
  SPARE(IElement, RewardsElement)                                                                  \
  SPARE(ISpriteImage, RewardBgImage)                                                               \
  USED(IListBox, BattleRewardsListBox)                                                             \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnContinueTemplate)
/* The names in the table become part of what code using `BattleEndPvpElements` refers to, so keep
   their spelling exactly, including `OpponenetStatsBottomElement`, unless the users and the layout
   change with it. */
VANTOR_BINDING(BattleEndPvpElements, "ui_battle_end_pvp", ELEMENTS)
#undef ELEMENTS
