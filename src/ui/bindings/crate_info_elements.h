/*
 * Defines CrateInfoElements, a crate detail screen with previous and next buttons for moving
 * between crates. One part has the crate effect, buy and open buttons, an instruction label, a
 * meter and a lock image; the other has two headed sections, one for items and one for rarities.
 * Buying and opening are separate templates with different nested button types. The header only
 * lists these parts for VANTOR_BINDING and holds no logic for choosing which of them are shown.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"
#include "ui/bindings/template_alliance_crate_vfx_elements.h"
#include "ui/bindings/template_item_elements.h"
#include "ui/bindings/template_item_named_elements.h"
#include "ui/bindings/template_meter_elements.h"
#include "ui/bindings/template_reward_h_desc_elements.h"

/* The single-item entries, ItemSingleTemplate and ItemSingleTemplateTemplate, are SPARE and wrap
   two different types, while the multiple-item group is USED. That group has three fixed slots,
   Item1Template to Item3Template, all of type TemplateItemElements, so a fourth item would need
   another entry. TemplateAllianceCrateVfxPosElements and BtnTemplatePrimarySmallIconElements have
   no include of exactly their name; keep the alliance crate effect and primary icon headers even
   though a search of the list for their names finds no exact match. */
#define ELEMENTS(USED, SPARE)                                                    \
  USED(IElement, RootElement)                                                    \
  SPARE(IElement, CrateInfoElement)                                              \
  SPARE(IElement, CrateContainerElement)                                         \
  SPARE(ISpriteImage, ImgImage)                                                  \
  SPARE(IElement, CrateElement)                                                  \
  USED(ITemplate<TemplateAllianceCrateVfxPosElements>, CrateVfxTemplateTemplate) \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnBuyTemplate)           \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnOpenTemplate)                   \
  USED(ILabel, InstructionsLabel)                                                \
  USED(ITemplate<TemplateMeterElements>, MeterTemplate)                          \
  USED(ISpriteImage, LockImage)                                                  \
  SPARE(IElement, ContentContainerElement)                                       \
  SPARE(IElement, ContentPanelElement)                                           \
  SPARE(IElement, TopElement)                                                    \
  SPARE(ISpriteImage, ContentHeader1Image)                                       \
  USED(ILabel, Header1Label)                                                     \
  SPARE(ITemplate<TemplateItemNamedElements>, ItemSingleTemplate)                \
  SPARE(ITemplate<TemplateRewardHDescElements>, ItemSingleTemplateTemplate)      \
  USED(IElement, ItemMultipleElement)                                            \
  USED(ITemplate<TemplateItemElements>, Item1Template)                           \
  USED(ITemplate<TemplateItemElements>, Item2Template)                           \
  USED(ITemplate<TemplateItemElements>, Item3Template)                           \
  USED(IElement, BottomElement)                                                  \
  SPARE(ISpriteImage, ContentHeader2Image)                                       \
  USED(ILabel, Header2Label)                                                     \
  USED(IElement, RarityContainerElement)                                         \
  SPARE(IElement, HlgRarityElement)                                              \
  USED(IButton, Rarity1Button)                                                   \
  SPARE(ISpriteImage, Quality1BgImage)                                           \
  SPARE(ISpriteImage, Quality1BorderImage)                                       \
  SPARE(ISpriteImage, Rarity1BgImage)                                            \
  USED(ILabel, Rarity1Label)                                                     \
  SPARE(ISpriteImage, HlgRarityRarity1DividerTopGlowImage)                       \
  SPARE(ISpriteImage, HlgRarityRarity1DividerBotGlowImage)                       \
  SPARE(ISpriteImage, DataTape1Image)                                            \
  USED(ILabel, Amount1Label)                                                     \
  USED(ILabel, Tapes1Label)                                                      \
  USED(IButton, Rarity2Button)                                                   \
  SPARE(ISpriteImage, Quality2BgImage)                                           \
  SPARE(ISpriteImage, Quality2BorderImage)                                       \
  SPARE(ISpriteImage, Rarity2BgImage)                                            \
  USED(ILabel, Rarity2Label)                                                     \
  SPARE(ISpriteImage, HlgRarityRarity2DividerTopGlowImage)                       \
  SPARE(ISpriteImage, HlgRarityRarity2DividerBotGlowImage)                       \
  SPARE(ISpriteImage, DataTape2Image)                                            \
  USED(ILabel, Tapes2Label)                                                      \
  USED(ILabel, Amount2Label)                                                     \
  USED(IButton, PrevCrateButton)                                                 \
  SPARE(ISpriteImage, PrevBgImage)                                               \
  USED(IButton, NextCrateButton)                                                 \
  SPARE(ISpriteImage, NextBgImage)
/* The two rarity groups do not list their labels in the same order, so pair them by name and not
   by position. Counting each group's button as 1, entry 9 is Amount1Label in the first group but
   Tapes2Label in the second, and entry 10 is Tapes1Label against Amount2Label. Both are ILabel, so
   a mix-up would not show as a type error. */
VANTOR_BINDING(CrateInfoElements, "ui_crate_info", ELEMENTS)
#undef ELEMENTS
