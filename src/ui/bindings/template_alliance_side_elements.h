#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_battle_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_alliance_crate_vfx_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"
#include "ui/bindings/template_meter_elements.h"

#define ELEMENTS(USED, SPARE)                                               \
  USED(IElement, RootElement)                                               \
  USED(IButton, TemplateAllianceSideProgButton)                             \
  SPARE(IElement, RootTemplateAllianceSideProgBgGroupElement)               \
  SPARE(ISpriteImage, RootTemplateAllianceSideProgBgGroupBgImage)           \
  SPARE(ISpriteImage, RootTemplateAllianceSideProgBgGroupBgGradImage)       \
  SPARE(ISpriteImage, RootTemplateAllianceSideProgBgGroupBgBorderImage)     \
  SPARE(ISpriteImage, BgGradBotImage)                                       \
  USED(ISpriteImage, RootTemplateAllianceSideProgCrateImage)                \
  SPARE(IElement, RootTemplateAllianceSideProgCrateVfxElement)              \
  USED(ITemplate<TemplateAllianceCrateVfxNegElements>,                      \
       RootTemplateAllianceSideProgCrateVfxCrateVfxTemplateTemplate)        \
  SPARE(IElement, RootTemplateAllianceSideProgHeaderElement)                \
  SPARE(ISpriteImage, RootTemplateAllianceSideProgHeaderHeaderImage)        \
  USED(ILabel, RootTemplateAllianceSideProgHeaderCrateTitleLabel)           \
  USED(ILabel, TimerLabel)                                                  \
  USED(ILabel, RootTemplateAllianceSideProgLevelLabel)                      \
  USED(ISpriteImage, LockedImage)                                           \
  USED(ILabel, ProgressLabel)                                               \
  USED(ILabel, NextCrateLabel)                                              \
  USED(IListBox, NextCrateRewardsListBox)                                   \
  USED(ITemplate<TemplateMeterElements>, MeterTemplate)                     \
  USED(IElement, IneligibleElement)                                         \
  SPARE(ISpriteImage, BgIneligibleImage)                                    \
  USED(ILabel, IneligibleLabel)                                             \
  USED(ITemplate<BtnTemplatePrimaryElements>, ProgViewRewardsTemplate)      \
  USED(IElement, TemplateAllianceSideReadyElement)                          \
  SPARE(IElement, RootTemplateAllianceSideReadyBgGroupElement)              \
  SPARE(ISpriteImage, RootTemplateAllianceSideReadyBgGroupBgImage)          \
  SPARE(ISpriteImage, RootTemplateAllianceSideReadyBgGroupBgGradImage)      \
  SPARE(ISpriteImage, RootTemplateAllianceSideReadyBgGroupBgBorderImage)    \
  USED(ISpriteImage, RootTemplateAllianceSideReadyCrateImage)               \
  SPARE(IElement, RootTemplateAllianceSideReadyCrateVfxElement)             \
  USED(ITemplate<TemplateAllianceCrateVfxNegElements>,                      \
       RootTemplateAllianceSideReadyCrateVfxCrateVfxTemplateTemplate)       \
  SPARE(ISpriteImage, RootTemplateAllianceSideReadyHeaderImage)             \
  USED(ILabel, RootTemplateAllianceSideReadyCrateTitleLabel)                \
  USED(ILabel, CrateRewardLabel)                                            \
  USED(ILabel, RootTemplateAllianceSideReadyLevelLabel)                     \
  USED(ITemplate<BtnTemplateBattleElements>, OpenTemplate)                  \
  USED(IElement, TimerElement)                                              \
  USED(ILabel, TimerNextLabel)                                              \
  USED(IElement, TemplateAllianceSideAdElement)                             \
  SPARE(IElement, RootTemplateAllianceSideAdBgGroupElement)                 \
  SPARE(ISpriteImage, RootTemplateAllianceSideAdBgGroupBgImage)             \
  SPARE(ISpriteImage, RootTemplateAllianceSideAdBgGroupBgGradImage)         \
  SPARE(ISpriteImage, RootTemplateAllianceSideAdBgGroupBgBorderImage)       \
  SPARE(IElement, RootTemplateAllianceSideAdHeaderElement)                  \
  SPARE(ISpriteImage, RootTemplateAllianceSideAdHeaderHeaderImage)          \
  USED(ILabel, RootTemplateAllianceSideAdHeaderCrateTitleLabel)             \
  USED(ILabel, CrateTimerLabel)                                             \
  SPARE(ISpriteImage, RootTemplateAllianceSideAdCrateImage)                 \
  SPARE(IElement, RootTemplateAllianceSideAdCrateVfxElement)                \
  SPARE(ITemplate<TemplateAllianceCrateVfxNegElements>,                     \
        RootTemplateAllianceSideAdCrateVfxCrateVfxTemplateTemplate)         \
  SPARE(ISpriteImage, PvpCurrencyImage)                                     \
  SPARE(ISpriteImage, CodesImage)                                           \
  SPARE(ISpriteImage, TemplateAllianceSideAdPvpDatatapeImage)               \
  SPARE(ISpriteImage, TemplateAllianceSideAdPvpDatatapePvpDatatapeImage)    \
  SPARE(ISpriteImage, PvpDatatapeBorderImage)                               \
  SPARE(ITemplate<TemplateCharacterDatatapeElements>, DataTapeIconTemplate) \
  USED(ITemplate<BtnTemplatePrimaryElements>, AdViewRewardsTemplate)
VANTOR_BINDING(TemplateAllianceSideElements, "ui_template_alliance_side", ELEMENTS)
#undef ELEMENTS
