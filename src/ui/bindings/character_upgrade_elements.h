/*
 * Lays out the character upgrade screen as three areas in one list: an inventory side with a card,
 * a shard meter and add and remove buttons; a middle with the set amount and a cost icon; and an
 * upgrade side with a second card, level and tier progress, power and their change labels. Two
 * confirm button variants close the list, one with an icon and one without, each with its own
 * sprite image and effect template. VANTOR_BINDING turns the list into the
 * CharacterUpgradeElements type, with the card, button and effect templates nesting element types
 * of their own.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"
#include "ui/bindings/btn_template_secondary_icon_elements.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/bindings/template_character_card_empty_elements.h"
#include "ui/bindings/vfx_btn_rank_up_elements.h"

/* The template argument, not the entry name, says what a slot holds: CardEmptyLeftTemplate wraps
   TemplateCharacterCardEmptyElements, but CardEmptyRightTemplate wraps
   TemplateCharacterCardElements. No include carries the exact name of
   BtnTemplatePrimaryLargeIconElements, so do not drop btn_template_primary_icon_elements.h because
   its name matches no entry. The level meter is two USED IProgressImage entries,
   MtrLevelProgressDeltaImage and MtrLevelProgressImage, whose highlights are SPARE, while the
   shard meter's highlight is USED. Each change display pairs a USED container and label with a
   SPARE glow; for the tier these are TierDeltaElement, TierPowerDeltaLabel and TierDeltaGlowImage. */
#define ELEMENTS(USED, SPARE)                                                                 \
  USED(IElement, RootElement)                                                                 \
  SPARE(IElement, DialogElement)                                                              \
  USED(IElement, MaxElement)                                                                  \
  USED(ILabel, MaxAlertLabel)                                                                 \
  SPARE(ISpriteImage, ArrowImage)                                                             \
  SPARE(IElement, InventoryElement)                                                           \
  SPARE(IElement, InventoryVLGElement)                                                        \
  SPARE(IElement, InventoryCardElement)                                                       \
  USED(ITemplate<TemplateCharacterCardEmptyElements>, CardEmptyLeftTemplate)                  \
  USED(IElement, InventoryIconElement)                                                        \
  USED(ISpriteImage, InventoryIconSpriteImage)                                                \
  USED(IElement, ShardProgressElement)                                                        \
  USED(IElement, CharShardProgressElement)                                                    \
  SPARE(ISpriteImage, ShardProgressBgImage)                                                   \
  USED(IProgressImage, MtrShardProgressImage)                                                 \
  USED(IProgressImage, MtrShardProgressHighlightImage)                                        \
  SPARE(ISpriteImage, DialogInventoryInventoryVLGShardProgressHighlightImage)                 \
  SPARE(ILabel, DialogInventoryInventoryVLGShardProgressMaxRankLabel)                         \
  SPARE(IElement, InventoryAmntElement)                                                       \
  USED(ILabel, InventoryAmntLabel)                                                            \
  USED(IElement, InventoryButtonsElement)                                                     \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, RemoveTemplate)                           \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, AddTemplate)                              \
  SPARE(IElement, MiddleGroupElement)                                                         \
  SPARE(IElement, MiddleElement)                                                              \
  USED(ILabel, SetAmntLabel)                                                                  \
  USED(ISpriteImage, IconcostImage)                                                           \
  SPARE(IElement, UpgradeElement)                                                             \
  SPARE(IElement, UpgradeVLGElement)                                                          \
  USED(ITemplate<TemplateCharacterCardElements>, CardEmptyRightTemplate)                      \
  USED(IElement, PowerDeltaElement)                                                           \
  SPARE(ISpriteImage, PowerDeltaGlowImage)                                                    \
  USED(ILabel, CharacterPowerDeltaLabel)                                                      \
  USED(IElement, RankDeltaElement)                                                            \
  SPARE(ISpriteImage, RankDeltaGlowImage)                                                     \
  USED(ILabel, RankPowerDeltaLabel)                                                           \
  USED(IElement, LevelProgressElement)                                                        \
  USED(ILabel, LevelLabel)                                                                    \
  SPARE(IElement, CharLevelProgressElement)                                                   \
  SPARE(ISpriteImage, LevelProgressBgImage)                                                   \
  USED(IProgressImage, MtrLevelProgressDeltaImage)                                            \
  SPARE(IProgressImage, CharLevelProgressMtrLevelProgressDeltaMtrLevelProgressHighlightImage) \
  USED(IProgressImage, MtrLevelProgressImage)                                                 \
  SPARE(IProgressImage, CharLevelProgressMtrLevelProgressMtrLevelProgressHighlightImage)      \
  USED(IElement, LevelDeltaElement)                                                           \
  SPARE(ISpriteImage, LevelDeltaGlowImage)                                                    \
  USED(ILabel, CharacterLevelDeltaLabel)                                                      \
  SPARE(ISpriteImage, DialogUpgradeUpgradeVLGLevelProgressHighlightImage)                     \
  SPARE(ILabel, DialogUpgradeUpgradeVLGLevelProgressMaxRankLabel)                             \
  USED(IElement, TierProgressElement)                                                         \
  USED(ILabel, TierLabel)                                                                     \
  USED(IElement, TierDeltaElement)                                                            \
  SPARE(ISpriteImage, TierDeltaGlowImage)                                                     \
  USED(ILabel, TierPowerDeltaLabel)                                                           \
  USED(IElement, CharacterPowerBotElement)                                                    \
  USED(ILabel, CharacterPowerLabel)                                                           \
  USED(IElement, PowerDeltaBotElement)                                                        \
  SPARE(ISpriteImage, PowerDeltaGlowBotImage)                                                 \
  USED(ILabel, CharacterPowerDeltaBotLabel)                                                   \
  USED(ISpriteImage, ConfirmIconImage)                                                        \
  USED(ITemplate<BtnTemplatePrimaryLargeIconElements>, ConfirmIconTemplate)                   \
  USED(ITemplate<VfxBtnRankUpElements>, VfxConfirmIconTemplate)                               \
  USED(ISpriteImage, ConfirmImage)                                                            \
  USED(ITemplate<BtnTemplatePrimaryElements>, ConfirmTemplate)                                \
  USED(ITemplate<VfxBtnRankUpElements>, VfxConfirmTemplate)
/* The power change appears twice in the list, as PowerDeltaElement with CharacterPowerDeltaLabel
   and as PowerDeltaBotElement with CharacterPowerDeltaBotLabel, so a change to how one is updated
   has to consider the other. The confirm variants are parallel sets: ConfirmIconImage,
   ConfirmIconTemplate and VfxConfirmIconTemplate against ConfirmImage, ConfirmTemplate and
   VfxConfirmTemplate. Both effect entries have the type VfxBtnRankUpElements, as RemoveTemplate
   and AddTemplate share theirs, so the compiler cannot tell a swapped pair by type; the two
   confirm buttons do differ in type. */
VANTOR_BINDING(CharacterUpgradeElements, "ui_character_upgrade", ELEMENTS)
#undef ELEMENTS
