#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_ops_list_item_notif_elements.h"
#include "ui/bindings/vfx_btn_rank_up_elements.h"

#define ELEMENTS(USED, SPARE)                                        \
  USED(IElement, RootElement)                                        \
  USED(IElement, TemplateOpsListItemElement)                         \
  SPARE(ISpriteImage, PanelCollectMaskImage)                         \
  SPARE(ISpriteImage, PanelCollectImage)                             \
  SPARE(ISpriteImage, PanelCollectEdgeImage)                         \
  SPARE(ISpriteImage, PanelCollectEdgeGradImage)                     \
  SPARE(IElement, RewardsElement)                                    \
  SPARE(ISpriteImage, RewardsImage)                                  \
  USED(IListBox, HlgRewardsListBox)                                  \
  SPARE(ISpriteImage, TitleLineImage)                                \
  USED(ISpriteImage, EventCheckMarkImage)                            \
  USED(ILabel, TaskProgressLabel)                                    \
  USED(ILabel, NameLabel)                                            \
  SPARE(ITemplate<TemplateOpsListItemNotifElements>, SheenTemplate)  \
  USED(ITemplate<BtnTemplatePrimaryElements>, RewardCollectTemplate) \
  SPARE(ITemplate<VfxBtnRankUp200Elements>, VfxRewardCollectTemplate)
VANTOR_BINDING(TemplateOpsListItemElements, "ui_template_ops_listItem", ELEMENTS)
#undef ELEMENTS
