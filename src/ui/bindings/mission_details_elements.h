#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_back_elements.h"
#include "ui/bindings/btn_template_battle_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_tab_mission_elements.h"
#include "ui/bindings/template_character_team_member_elements.h"

#define ELEMENTS(USED, SPARE)                                         \
  USED(IElement, RootElement)                                         \
  USED(IElement, UiElement)                                           \
  SPARE(IElement, BgElement)                                          \
  SPARE(ISpriteImage, BgTeamSelectImage)                              \
  SPARE(IElement, BgTeamSelectColumnElement)                          \
  SPARE(ISpriteImage, ColumnTopImage)                                 \
  SPARE(ISpriteImage, ColumnLeftImage)                                \
  SPARE(ISpriteImage, PlatformImage)                                  \
  SPARE(IElement, MissionInfoElement)                                 \
  SPARE(ISpriteImage, MissionInfoBgImage)                             \
  SPARE(IElement, LocationElement)                                    \
  SPARE(ISpriteImage, UiMissionInfoLocationTitleBgImage)              \
  USED(ILabel, UiMissionInfoLocationMissionTitleLabel)                \
  SPARE(ISpriteImage, UiMissionInfoLocationTitleLineTopImage)         \
  SPARE(ISpriteImage, UiMissionInfoLocationTitleLineBotImage)         \
  USED(ILabel, MissionTitleTopLabel)                                  \
  SPARE(IElement, DifficultyTabsElement)                              \
  SPARE(IElement, GrdTabsElement)                                     \
  USED(ITemplate<BtnTemplateTabMissionElements>, BtnNormalTemplate)   \
  USED(ITemplate<BtnTemplateTabMissionElements>, BtnHardTemplate)     \
  SPARE(ISpriteImage, DifficultyTabsDividerImage)                     \
  SPARE(IElement, EnemiesElement)                                     \
  SPARE(ISpriteImage, UiMissionInfoEnemiesTitleBgImage)               \
  USED(ILabel, MissionInfoEnemiesRewardsTitleLabel)                   \
  USED(IListBox, SrcEnemiesListBox)                                   \
  SPARE(IElement, RewardsElement)                                     \
  SPARE(ISpriteImage, UiMissionInfoRewardsTitleBgImage)               \
  USED(ILabel, MissionInfoRewardsRewardsTitleLabel)                   \
  USED(IListBox, RewardsListBox)                                      \
  SPARE(ISpriteImage, RewardsViewportImage)                           \
  SPARE(IElement, GrdRewardsElement)                                  \
  USED(IElement, RewardsRivalElement)                                 \
  SPARE(ISpriteImage, UiMissionInfoRewardsRivalTitleBgImage)          \
  USED(ILabel, RewardsTitleRightLabel)                                \
  SPARE(IElement, BonusElement)                                       \
  USED(IListBox, BonusListBox)                                        \
  SPARE(ISpriteImage, BonusViewportImage)                             \
  SPARE(IElement, GrdBonusElement)                                    \
  SPARE(IElement, CollectedElement)                                   \
  USED(ILabel, CollectedLabel)                                        \
  USED(ILabel, BonusFeedbackLabel)                                    \
  USED(IButton, OpenTeamSelectButton)                                 \
  USED(ISpriteImage, SkrimImage)                                      \
  SPARE(IElement, TeamElement)                                        \
  USED(ITemplate<TemplateCharacterTeamMemberElements>, Team1Template) \
  SPARE(IElement, TeamInfoElement)                                    \
  USED(ILabel, SlotDescriptionLabel)                                  \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnChooseTemplate)      \
  SPARE(IElement, MessageElement)                                     \
  USED(ILabel, MissionLabel)                                          \
  SPARE(IElement, MissionTitleElement)                                \
  SPARE(ISpriteImage, UiMissionTitleTitleBgImage)                     \
  USED(ILabel, UiMissionTitleMissionTitleLabel)                       \
  SPARE(ISpriteImage, MedalsImage)                                    \
  SPARE(ISpriteImage, NormalMedalImage)                               \
  SPARE(ISpriteImage, NormalMedalGlowImage)                           \
  USED(ILabel, MedalCountLabel)                                       \
  USED(IElement, TitleElement)                                        \
  SPARE(ISpriteImage, UiTitleTitleBgImage)                            \
  USED(ILabel, CharNameLabel)                                         \
  SPARE(ISpriteImage, UiTitleTitleLineBotImage)                       \
  SPARE(ISpriteImage, TitleLineBotGlowImage)                          \
  SPARE(ISpriteImage, UiTitleTitleLineTopImage)                       \
  SPARE(ISpriteImage, TitleLineTopGlowImage)                          \
  USED(IElement, NameElement)                                         \
  SPARE(ISpriteImage, UiNameTitleBgImage)                             \
  USED(IElement, RequirementsElement)                                 \
  SPARE(IElement, RecommendedElement)                                 \
  USED(ILabel, RecommendedRoleLabel)                                  \
  USED(IButton, RecommendedRoleButton)                                \
  USED(ISpriteImage, RecommendedRoleImage)                            \
  SPARE(IElement, RequiredElement)                                    \
  USED(ILabel, RequiredPowerTitleLabel)                               \
  USED(ILabel, RequiredPowerLabel)                                    \
  USED(IElement, RequiredTagElement)                                  \
  USED(ILabel, RequiredTagTitleLabel)                                 \
  USED(ISpriteImage, TagImage)                                        \
  USED(ILabel, RequiredTagLabel)                                      \
  SPARE(IElement, CharInfoElement)                                    \
  SPARE(IElement, MemberInfoElement)                                  \
  SPARE(ISpriteImage, MemberClassImage)                               \
  SPARE(ILabel, MemberPowerLabel)                                     \
  SPARE(IElement, TeamSelectElement)                                  \
  SPARE(IElement, CharSelectElement)                                  \
  SPARE(IElement, CharSelectBgElement)                                \
  SPARE(ISpriteImage, CharSelectBgImage)                              \
  SPARE(ISpriteImage, CharSelectBg2Image)                             \
  USED(IListBox, CharSelectListBox)                                   \
  SPARE(ISpriteImage, CharSelectViewPortImage)                        \
  SPARE(IElement, GrdCharSelectElement)                               \
  USED(ILabel, InstructionLabel)                                      \
  SPARE(ISpriteImage, CharSelectTeamSelectCloseImage)                 \
  SPARE(ISpriteImage, CharSelectTeamSelectCloseTeamSelectCloseImage)  \
  USED(ITemplate<BtnTemplateBackElements>, BtnCloseTemplate)          \
  SPARE(ISpriteImage, FilterImage)                                    \
  USED(ILabel, FilterLabel)                                           \
  USED(IListBox, FilterBtnsListBox)                                   \
  SPARE(ISpriteImage, FilterBtnsImage)                                \
  SPARE(IElement, GrdFilterElement)                                   \
  SPARE(ISpriteImage, ScrollbarImage)                                 \
  SPARE(IElement, SlidingAreaElement)                                 \
  SPARE(ISpriteImage, HandleImage)                                    \
  USED(IElement, RequirementElement)                                  \
  SPARE(ISpriteImage, RequirementBgImage)                             \
  USED(ILabel, RequirementLabel)                                      \
  SPARE(ISpriteImage, ButtonsImage)                                   \
  SPARE(IElement, GrdPlayBtnsElement)                                 \
  USED(ITemplate<BtnTemplateBattleElements>, BtnSimTemplate)          \
  USED(ITemplate<BtnTemplateBattleElements>, BtnPlayTemplate)         \
  USED(IElement, FatigueElement)                                      \
  SPARE(ISpriteImage, FatigueBgImage)                                 \
  USED(ILabel, FatigueLabel)
VANTOR_BINDING(MissionDetailsElements, "ui_mission_details", ELEMENTS)
#undef ELEMENTS
