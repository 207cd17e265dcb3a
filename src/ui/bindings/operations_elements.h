/*
 * Lists the elements of "ui_operations" for OperationsElements and sorts them between two macros.
 * Seven entries go to USED: the root, OpsEmptyImage and EmptyLabel, the operations list box, the
 * navigation list box, CalButton and OpsEventElement. The rest go to SPARE, including the pieces
 * of the event area such as its rewards, progress images and event list. The finished list is
 * passed by name to VANTOR_BINDING and undefined straight after, so it must be complete before
 * that line.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_milestone_elements.h"

/* Some names differ only by a repeated part: OpsEmptyImage is USED while OpsEmptyEmptyImage is
   SPARE, and RootEffectMaskImage sits next to RootEffectMaskEffectMaskImage. Both names in such a
   pair have the type ISpriteImage, so the type gives no hint when the wrong one is picked. Of the
   four list boxes, VlgOpsListListBox and HlgNavBtnsListBox are USED, while NextRewardsListBox and
   VlgEventListListBox are SPARE. OpsEventElement is the last USED entry, and everything below it
   is SPARE. To work with one part of the event area, move that part's own entry. */
#define ELEMENTS(USED, SPARE)                                             \
  USED(IElement, RootElement)                                             \
  SPARE(IElement, BgElement)                                              \
  SPARE(ISpriteImage, BgImage)                                            \
  SPARE(ISpriteImage, BgGroundImage)                                      \
  SPARE(ILabel, DialogTitleLabel)                                         \
  SPARE(IElement, OpsElement)                                             \
  SPARE(ISpriteImage, RootOpsPanelImage)                                  \
  USED(ISpriteImage, OpsEmptyImage)                                       \
  SPARE(ISpriteImage, OpsEmptyEmptyImage)                                 \
  SPARE(ISpriteImage, ShadowImage)                                        \
  USED(ILabel, EmptyLabel)                                                \
  SPARE(IElement, OpsListElement)                                         \
  SPARE(ISpriteImage, OpsListImage)                                       \
  USED(IListBox, VlgOpsListListBox)                                       \
  SPARE(ISpriteImage, ScrollGradientImage)                                \
  SPARE(ISpriteImage, GradBotImage)                                       \
  SPARE(ISpriteImage, GradTopImage)                                       \
  SPARE(ISpriteImage, ScrollbarImage)                                     \
  SPARE(IElement, SlidingAreaElement)                                     \
  SPARE(ISpriteImage, HandleImage)                                        \
  SPARE(ISpriteImage, FillMaskImage)                                      \
  SPARE(ISpriteImage, CutoutMaskImage)                                    \
  SPARE(ISpriteImage, RootEffectMaskImage)                                \
  SPARE(ISpriteImage, RootEffectMaskEffectMaskImage)                      \
  USED(IButton, CalButton)                                                \
  SPARE(ISpriteImage, NavImage)                                           \
  SPARE(ISpriteImage, NavGradImage)                                       \
  SPARE(IElement, TabsElement)                                            \
  SPARE(IElement, TabsViewportElement)                                    \
  SPARE(ISpriteImage, RootNavTabsTabsViewportPanelImage)                  \
  USED(IListBox, HlgNavBtnsListBox)                                       \
  SPARE(ISpriteImage, TabStrokeImage)                                     \
  SPARE(ISpriteImage, DailyBgDividerImage)                                \
  USED(IElement, OpsEventElement)                                         \
  SPARE(ISpriteImage, OpsEventEventBgImage)                               \
  SPARE(ISpriteImage, OpsEventEventBgEventBgImage)                        \
  SPARE(ISpriteImage, EventBgOverlayImage)                                \
  SPARE(ISpriteImage, EventInfoBgImage)                                   \
  SPARE(IElement, EventRewardsElement)                                    \
  SPARE(IElement, RewardGroupElement)                                     \
  SPARE(ITemplate<TemplateMilestoneElements>, Reward1Template)            \
  SPARE(ITemplate<TemplateMilestoneElements>, Reward2Template)            \
  SPARE(ITemplate<TemplateMilestoneElements>, Reward3Template)            \
  SPARE(ITemplate<TemplateMilestoneElements>, Reward4Template)            \
  SPARE(ITemplate<TemplateMilestoneElements>, Reward5Template)            \
  SPARE(IElement, TriangleGroupElement)                                   \
  SPARE(ISpriteImage, Triangle1Image)                                     \
  SPARE(ISpriteImage, Triangle2Image)                                     \
  SPARE(ISpriteImage, Triangle3Image)                                     \
  SPARE(ISpriteImage, Triangle4Image)                                     \
  SPARE(ISpriteImage, Triangle5Image)                                     \
  SPARE(ISpriteImage, ProgressBackImage)                                  \
  SPARE(ISpriteImage, MtrProgressImage)                                   \
  SPARE(IProgressImage, MtrProgressFillImage)                             \
  SPARE(ITemplate<BtnTemplatePrimaryElements>, CollectTemplate)           \
  SPARE(IElement, NextRewardsGroupElement)                                \
  SPARE(IListBox, NextRewardsListBox)                                     \
  SPARE(IElement, NextRewardsElement)                                     \
  SPARE(IElement, GrdNextRewardsElement)                                  \
  SPARE(ISpriteImage, RootOpsEventEventRewardsNextRewardsGroupPanelImage) \
  SPARE(ILabel, OpsEventEventRewardsNextRewardsGroupPointsRemainingLabel) \
  SPARE(IElement, EventListElement)                                       \
  SPARE(ISpriteImage, EventListImage)                                     \
  SPARE(IListBox, VlgEventListListBox)                                    \
  SPARE(ILabel, OpsEventPointsRemainingLabel)
/* BtnTemplatePrimaryElements and TemplateMilestoneElements occur here only in SPARE entries,
   CollectTemplate and Reward1Template to Reward5Template. Their headers still matter to any
   expansion that writes those types out, since macro arguments are plain tokens until then. The
   progress entries also need care: MtrProgressImage is an ISpriteImage in this list and
   MtrProgressFillImage is the IProgressImage, whereas PvpMilestoneRewardElements gives the name
   MtrProgressImage to an IProgressImage. Check the type before carrying code from one binding to
   the other. */
VANTOR_BINDING(OperationsElements, "ui_operations", ELEMENTS)
#undef ELEMENTS
