/*
 * Declares the binding for the shop crate info UI, which shows a crate with its description, a
 * code progress bar, a list of rewards and buttons to buy or open. VANTOR_BINDING expands the list
 * macro into ShopCrateInfoElements. The buttons are nested template bindings, so the includes must
 * come first.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"

/* The progress bar is reached through three USED rows: CodeProgressBarElement for the bar as a
   whole, MtrCodeProgressImage for the fill and CodeCountLabel for the text. The fill is an
   IProgressImage, unlike its plain background sprite. The buy and open buttons have different
   template types, so they are not interchangeable. */
#define ELEMENTS(USED, SPARE)                                          \
  USED(IElement, RootElement)                                          \
  SPARE(IElement, CrateInfoElement)                                    \
  SPARE(IElement, TopElement)                                          \
  SPARE(IElement, CrateElement)                                        \
  USED(ISpriteImage, CrateImage)                                       \
  SPARE(IElement, CrateDescriptionElement)                             \
  USED(ILabel, DescriptionLabel)                                       \
  USED(IElement, CodeProgressBarElement)                               \
  SPARE(IElement, CodeProgressMeterElement)                            \
  SPARE(ISpriteImage, CodeProgressBgImage)                             \
  USED(IProgressImage, MtrCodeProgressImage)                           \
  USED(ILabel, CodeCountLabel)                                         \
  SPARE(IElement, RewardElement)                                       \
  SPARE(ISpriteImage, TitleBgImage)                                    \
  SPARE(ISpriteImage, TitleLineImage)                                  \
  SPARE(ISpriteImage, TitleLine2Image)                                 \
  SPARE(ISpriteImage, RewardImage)                                     \
  USED(IListBox, HlgRewardListBox)                                     \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnBuyTemplate) \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnOpenTemplate)
VANTOR_BINDING(ShopCrateInfoElements, "ui_shop_crate_info", ELEMENTS)
#undef ELEMENTS
