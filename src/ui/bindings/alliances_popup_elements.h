/*
 * Binds the `ui_alliances_popup` layout, a popup with side tabs and several content panels, to the
 * class `AlliancesPopupElements`. One flat table holds the rows of all panels: members, stats,
 * edit, player and icon choice. Each panel has a `USED` root element, followed by the rows that
 * belong to it, so a panel can be addressed as a whole as well as through its parts. Buttons and
 * the profile picture are nested bindings, whose classes come from the includes.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_purchase_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/btn_template_secondary_icon_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_elements.h"
#include "ui/bindings/btn_template_tab_elements.h"
#include "ui/bindings/btn_template_tab_side_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/* Names are short where they are unique and spell out the path where they would clash. The
   members, stats, edit, player and icon panels each have a background called `Bg`, hence
   `AlliancesPopupContentMembersBgImage` beside `AlliancesPopupContentStatsBgImage`, while the only
   `AvatarImage` needs no prefix. When you add a row whose short name is taken, give it the path
   too. Name and description have an input field and a default label each as `USED` rows; type and
   minimum level have back and next buttons with a label instead. The four `MembersSort` rows are
   the only ones that need `BtnTemplateTabElements`. */
#define ELEMENTS(USED, SPARE)                                                                      \
  USED(IElement, RootElement)                                                                      \
  SPARE(IElement, AlliancesPopupElement)                                                           \
  USED(IElement, SideTabElement)                                                                   \
  SPARE(IElement, VlgSideTabElement)                                                               \
  USED(ITemplate<BtnTemplateTabSideElements>, SideTab1Template)                                    \
  USED(ITemplate<BtnTemplateTabSideElements>, SideTab2Template)                                    \
  USED(ITemplate<BtnTemplateTabSideElements>, SideTab3Template)                                    \
  USED(ITemplate<BtnTemplateSecondaryElements>, ActionTemplate)                                    \
  USED(IElement, ContentMembersElement)                                                            \
  SPARE(ISpriteImage, AlliancesPopupContentMembersBgImage)                                         \
  SPARE(ISpriteImage, AlliancesPopupContentMembersBgGradImage)                                     \
  SPARE(IElement, MembersElement)                                                                  \
  SPARE(ISpriteImage, MembersImage)                                                                \
  USED(IListBox, VlgMembersListBox)                                                                \
  SPARE(ISpriteImage, ScrollbarMembersImage)                                                       \
  SPARE(IElement, AlliancesPopupContentMembersScrollbarMembersSlidingAreaElement)                  \
  SPARE(ISpriteImage, AlliancesPopupContentMembersScrollbarMembersSlidingAreaHandleImage)          \
  USED(IElement, MembersNavElement)                                                                \
  SPARE(ITemplate<BtnTemplateTabElements>, MembersSort1Template)                                   \
  SPARE(ITemplate<BtnTemplateTabElements>, MembersSort2Template)                                   \
  SPARE(ITemplate<BtnTemplateTabElements>, MembersSort3Template)                                   \
  SPARE(ITemplate<BtnTemplateTabElements>, MembersSort4Template)                                   \
  SPARE(IElement, MembersCategoriesElement)                                                        \
  SPARE(ISpriteImage, MembersCategoriesBgImage)                                                    \
  USED(ILabel, EventWinsLabel)                                                                     \
  USED(IElement, ContentStatsElement)                                                              \
  SPARE(ISpriteImage, AlliancesPopupContentStatsBgImage)                                           \
  SPARE(ISpriteImage, AlliancesPopupContentStatsBgGradImage)                                       \
  SPARE(IElement, StatsElement)                                                                    \
  SPARE(ISpriteImage, StatsImage)                                                                  \
  USED(IListBox, VlgStatsListBox)                                                                  \
  SPARE(ISpriteImage, ScrollbarStatsImage)                                                         \
  SPARE(IElement, AlliancesPopupContentStatsScrollbarStatsSlidingAreaElement)                      \
  SPARE(ISpriteImage, AlliancesPopupContentStatsScrollbarStatsSlidingAreaHandleImage)              \
  USED(IElement, ContentEditElement)                                                               \
  SPARE(IButton, DropDownScrimButton)                                                              \
  USED(IElement, ContentElement)                                                                   \
  SPARE(ISpriteImage, AlliancesPopupContentEditContentBgImage)                                     \
  SPARE(ISpriteImage, AlliancesPopupContentEditContentBgGradImage)                                 \
  USED(ITemplate<BtnTemplatePurchaseElements>, CreateTemplate)                                     \
  SPARE(IElement, RightElement)                                                                    \
  SPARE(IButton, InputNameButton)                                                                  \
  SPARE(ISpriteImage, InputNameImage)                                                              \
  USED(IInputField, NameInputField)                                                                \
  USED(ILabel, NameDefaultLabel)                                                                   \
  SPARE(ILabel, NameDisplayLabel)                                                                  \
  SPARE(IButton, InputDescriptionButton)                                                           \
  SPARE(ISpriteImage, InputDescriptionImage)                                                       \
  USED(IInputField, DescriptionInputField)                                                         \
  USED(ILabel, DescriptionDefaultLabel)                                                            \
  SPARE(ILabel, DescriptionDisplayLabel)                                                           \
  SPARE(IButton, InputAllianceTypeButton)                                                          \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, ButtonTypeBackTemplate)                        \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, ButtonTypeNextTemplate)                        \
  USED(ILabel, TypeLabel)                                                                          \
  SPARE(IButton, InputMinLevelButton)                                                              \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, ButtonMinLevelBackTemplate)                    \
  USED(ITemplate<BtnTemplateSecondaryIconElements>, ButtonMinLevelNextTemplate)                    \
  USED(ILabel, MinLevelLabel)                                                                      \
  SPARE(IElement, LeftElement)                                                                     \
  SPARE(IButton, AvatarButton)                                                                     \
  USED(ISpriteImage, AvatarImage)                                                                  \
  USED(ITemplate<BtnTemplateSecondaryElements>, ChangeTemplate)                                    \
  USED(IElement, ContentPlayerElement)                                                             \
  SPARE(ISpriteImage, AlliancesPopupContentPlayerBgImage)                                          \
  SPARE(ISpriteImage, AlliancesPopupContentPlayerBgGradImage)                                      \
  USED(IButton, NextCharButton)                                                                    \
  SPARE(ISpriteImage, NextBgImage)                                                                 \
  USED(IButton, PrevCharButton)                                                                    \
  SPARE(ISpriteImage, PrevBgImage)                                                                 \
  SPARE(ISpriteImage, PlayerHeaderImage)                                                           \
  USED(ITemplate<TemplateProfilePicElements>, ImageTemplate)                                       \
  USED(ILabel, PlayerLevelLabel)                                                                   \
  SPARE(IElement, PlayerNameElement)                                                               \
  USED(ILabel, PlayerNameLabel)                                                                    \
  USED(ISpriteImage, UiTemplateAllianceRoleImage)                                                  \
  USED(ILabel, RoleLabel)                                                                          \
  SPARE(IElement, PlayerElement)                                                                   \
  SPARE(ISpriteImage, PlayerImage)                                                                 \
  USED(IListBox, VlgPlayerListBox)                                                                 \
  USED(IElement, ManageElement)                                                                    \
  USED(ITemplate<BtnTemplateSecondaryTextIconElements>, BanTemplate)                               \
  USED(ITemplate<BtnTemplateSecondaryTextIconElements>, DemoteTemplate)                            \
  USED(ITemplate<BtnTemplateSecondaryTextIconElements>, PromoteTemplate)                           \
  USED(IElement, ContentChooseIconElement)                                                         \
  USED(IElement, ContentChooseElement)                                                             \
  SPARE(ISpriteImage, AlliancesPopupContentChooseIconContentChooseBgImage)                         \
  SPARE(ISpriteImage, AlliancesPopupContentChooseIconContentChooseBgGradImage)                     \
  SPARE(ISpriteImage, ScrollbarImage)                                                              \
  SPARE(IElement, AlliancesPopupContentChooseIconContentChooseScrollbarSlidingAreaElement)         \
  SPARE(ISpriteImage, AlliancesPopupContentChooseIconContentChooseScrollbarSlidingAreaHandleImage) \
  USED(ITemplate<BtnTemplatePrimaryElements>, ConfirmTemplate)                                     \
  USED(IListBox, PicsListBox)                                                                      \
  SPARE(ISpriteImage, PicsImage)                                                                   \
  SPARE(IElement, GrdPicsElement)
/* The string is the asset name that ties the class to its layout, and it is separate from the
   class name: `VANTOR_DEFINE_BINDING` shows that a description stores both, the asset name and the
   class name as text. Renaming the class therefore leaves the asset name as it is. Descriptions of
   the bindings in this folder are defined in `all_bindings.cpp`, so a class added here needs its
   definition there, not through that macro. */
VANTOR_BINDING(AlliancesPopupElements, "ui_alliances_popup", ELEMENTS)
#undef ELEMENTS
