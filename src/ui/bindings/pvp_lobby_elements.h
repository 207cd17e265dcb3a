/*
 * Lists the elements of "ui_pvp_lobby" for PvpLobbyElements and brings several areas together in
 * one binding. Team slots, selection tabs, and character and squad list boxes come first, followed
 * by the squad slot. Map and featured character entries come next, then the ladder and milestone
 * entries, and last the play, change team and fatigue entries. Eight template headers are included
 * because the list names eight different template types. Each ITemplate entry is USED, whereas
 * most sprite images are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_back_elements.h"
#include "ui/bindings/btn_template_battle_elements.h"
#include "ui/bindings/btn_template_info_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"
#include "ui/bindings/template_character_team_member_elements.h"
#include "ui/bindings/template_squad_card_elements.h"
#include "ui/bindings/template_tab_elements.h"

/* The team templates are listed as Team1, Team3, Team2, so code should reach them by name and not
   take their place in the list as the slot number. CharSelectListBox and SquadSelectListBox are
   separate, as are TabHeroesTemplate and TabSquadTemplate, so a tab change involves two lists. The
   squad slot also has two forms, a plain SquadSlotEmptyElement and a SquadSlotFullTemplate with
   its own elements; code that updates the slot must handle both, or an empty and a filled slot
   could show together. */
#define ELEMENTS(USED, SPARE)                                            \
  USED(IElement, RootElement)                                            \
  USED(IElement, UiElement)                                              \
  SPARE(IElement, BgElement)                                             \
  SPARE(ISpriteImage, BgTeamSelectImage)                                 \
  SPARE(ISpriteImage, BgTeamSelect1Image)                                \
  SPARE(ISpriteImage, PlatformImage)                                     \
  USED(IButton, OpenTeamSelectButton)                                    \
  USED(ISpriteImage, SkrimImage)                                         \
  SPARE(IElement, LocationElement)                                       \
  SPARE(ISpriteImage, TitleBgImage)                                      \
  USED(ILabel, MapTitleLabel)                                            \
  SPARE(ISpriteImage, TitleLineTopImage)                                 \
  SPARE(ISpriteImage, TitleLineBotImage)                                 \
  USED(ILabel, MapTitleTopLabel)                                         \
  USED(IElement, TeamElement)                                            \
  USED(ITemplate<TemplateCharacterTeamMemberElements>, Team1Template)    \
  USED(ITemplate<TemplateCharacterTeamMemberElements>, Team3Template)    \
  USED(ITemplate<TemplateCharacterTeamMemberElements>, Team2Template)    \
  SPARE(IElement, SelectionTabsElement)                                  \
  SPARE(ISpriteImage, TabBgStrokeImage)                                  \
  SPARE(ISpriteImage, TabBgImage)                                        \
  SPARE(IElement, GrdTabsElement)                                        \
  USED(ITemplate<TemplateTabElements>, TabHeroesTemplate)                \
  USED(ITemplate<TemplateTabElements>, TabSquadTemplate)                 \
  SPARE(ISpriteImage, UiSelectionTabsDailyBgDividerImage)                \
  USED(IElement, MessageElement)                                         \
  SPARE(ILabel, MissionLabel)                                            \
  SPARE(IElement, CharSelectElement)                                     \
  SPARE(IElement, CharSelectBgElement)                                   \
  SPARE(ISpriteImage, CharSelectBgImage)                                 \
  SPARE(ISpriteImage, CharSelectBg2Image)                                \
  USED(IListBox, CharSelectListBox)                                      \
  SPARE(ISpriteImage, CharSelectViewPortImage)                           \
  SPARE(IElement, GrdCharSelectElement)                                  \
  USED(IListBox, SquadSelectListBox)                                     \
  SPARE(ISpriteImage, SquadSelectViewPortImage)                          \
  SPARE(IElement, GrdSquadSelectElement)                                 \
  USED(ILabel, InstructionLabel)                                         \
  SPARE(ISpriteImage, ScrollbarImage)                                    \
  SPARE(IElement, SlidingAreaElement)                                    \
  SPARE(ISpriteImage, HandleImage)                                       \
  SPARE(ISpriteImage, CharSelectTeamSelectCloseImage)                    \
  SPARE(ISpriteImage, CharSelectTeamSelectCloseTeamSelectCloseImage)     \
  USED(ITemplate<BtnTemplateBackElements>, BtnCloseTemplate)             \
  USED(IElement, SquadSlotElement)                                       \
  USED(IElement, SquadSlotEmptyElement)                                  \
  SPARE(ISpriteImage, CharBgUnlockedImage)                               \
  SPARE(ISpriteImage, CardStrokeImage)                                   \
  USED(ITemplate<TemplateSquadCardElements>, SquadSlotFullTemplate)      \
  SPARE(IElement, SlotDescriptionElement)                                \
  USED(ILabel, SlotDescriptionLabel)                                     \
  USED(ITemplate<BtnTemplateInfoElements>, InfoSquadsTemplate)           \
  SPARE(IElement, MapInfoElement)                                        \
  SPARE(IElement, DailyElement)                                          \
  SPARE(IElement, DailyContentElement)                                   \
  SPARE(ISpriteImage, FeaturedCharMaskImage)                             \
  USED(ISpriteImage, FeaturedCharImage)                                  \
  SPARE(ISpriteImage, FeaturedCharGradientImage)                         \
  SPARE(IButton, FeaturedCharButton)                                     \
  SPARE(IElement, FeaturedProgressElement)                               \
  USED(ILabel, FeaturedCharLabel)                                        \
  USED(ILabel, FeaturedCharNameLabel)                                    \
  SPARE(IElement, CharShardProgressElement)                              \
  SPARE(ISpriteImage, ShardImage)                                        \
  SPARE(IElement, CharShardElement)                                      \
  SPARE(ISpriteImage, ShardProgressBgImage)                              \
  USED(IProgressImage, MtrShardProgressImage)                            \
  SPARE(IProgressImage, MtrShardProgressHighlightImage)                  \
  SPARE(ISpriteImage, HighlightImage)                                    \
  USED(ILabel, ShardAmountLabel)                                         \
  SPARE(ISpriteImage, TodaysMapImage)                                    \
  SPARE(IButton, MapNameButton)                                          \
  USED(ISpriteImage, DailyMapImage)                                      \
  SPARE(ISpriteImage, DailyMapTitleBgImage)                              \
  USED(ILabel, TodaysMapLabel)                                           \
  USED(ILabel, MapNameLabel)                                             \
  SPARE(ISpriteImage, DailyMapTimerBgImage)                              \
  USED(ILabel, MapTimerLabel)                                            \
  SPARE(ISpriteImage, FeaturedTimerImage)                                \
  USED(ILabel, FeaturedCharTimerTitleLabel)                              \
  USED(ILabel, FeaturedCharTimerLabel)                                   \
  SPARE(IElement, EventElement)                                          \
  SPARE(ISpriteImage, DailyBgImage)                                      \
  SPARE(IElement, ArenaTitleElement)                                     \
  SPARE(ISpriteImage, ArenaTitleBgImage)                                 \
  USED(ILabel, ArenaEventTitleLabel)                                     \
  USED(ILabel, TimerLabel)                                               \
  SPARE(IElement, ArenaEventElement)                                     \
  USED(IButton, LadderButton)                                            \
  USED(ILabel, LadderTitleLabel)                                         \
  SPARE(IElement, LadderInfoElement)                                     \
  SPARE(IElement, LadderCenterInfoElement)                               \
  SPARE(ISpriteImage, ArenaMedalsImage)                                  \
  SPARE(ILabel, MedalCountLabel)                                         \
  USED(ILabel, LadderRankLabel)                                          \
  SPARE(IElement, LadderCtaElement)                                      \
  USED(ILabel, LadderLabel)                                              \
  SPARE(ISpriteImage, LadderArrowImage)                                  \
  SPARE(ISpriteImage, LadderArrowIconImage)                              \
  USED(IButton, MilestoneButton)                                         \
  USED(ILabel, MilestoneTitleLabel)                                      \
  SPARE(IButton, MilestoneRewardProgressButton)                          \
  USED(IButton, MilestoneRewardButton)                                   \
  USED(ISpriteImage, MilestoneRewardImage)                               \
  USED(ITemplate<TemplateCharacterDatatapeElements>, NextRewardTemplate) \
  USED(ILabel, MilestoneRewardAmountLabel)                               \
  USED(IButton, MilestoneProgressButton)                                 \
  SPARE(IButton, MilestoneMeterButton)                                   \
  SPARE(ISpriteImage, MeterBgImage)                                      \
  USED(IProgressImage, MtrMilestonedProgressImage)                       \
  SPARE(IProgressImage, MtrMilestoneProgressHighlightImage)              \
  USED(ILabel, MilestoneProgressLabel)                                   \
  USED(IButton, MilestoneCompleteButton)                                 \
  SPARE(ISpriteImage, MilestoneCompleteBurstImage)                       \
  USED(ILabel, MilestoneCompleteTitleLabel)                              \
  SPARE(IElement, MilestoneCtaElement)                                   \
  USED(ILabel, MilestoneLabel)                                           \
  USED(ISpriteImage, MilestoneArrowImage)                                \
  SPARE(ISpriteImage, MilestoneArrowIconImage)                           \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnClaimMilestoneTemplate) \
  SPARE(ISpriteImage, UiMapInfoEventDailyBgDividerImage)                 \
  USED(ITemplate<BtnTemplateBattleElements>, BtnPlayTemplate)            \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnChangeTeamTemplate)     \
  USED(IElement, FatigueElement)                                         \
  SPARE(ISpriteImage, FatigueBgImage)                                    \
  USED(ILabel, FatigueLabel)
/* Three timer labels are easy to confuse: MapTimerLabel follows the map entries,
   FeaturedCharTimerLabel has its own title label, and the plain TimerLabel follows
   ArenaEventTitleLabel. The milestone area has four USED buttons, MilestoneButton,
   MilestoneRewardButton, MilestoneProgressButton and MilestoneCompleteButton, plus
   BtnClaimMilestoneTemplate, so input there has several entry points. A reward can go through
   MilestoneRewardImage or NextRewardTemplate, which have different types. For both meters the main
   progress image is USED and the highlight is SPARE. MilestoneArrowImage is USED although
   LadderArrowImage is SPARE, so the two areas are not exact copies. */
VANTOR_BINDING(PvpLobbyElements, "ui_pvp_lobby", ELEMENTS)
#undef ELEMENTS
