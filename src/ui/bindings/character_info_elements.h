/*
 * Gathers the parts of the character detail screen into CharacterInfoElements: name and
 * description, full character image, lore, rivals, roles, abilities, and a stats area with rarity,
 * rank, power, class and status. A heading and its value are two entries, such as PowerTitleLabel
 * and PowerLabel, so an update of one leaves the other alone. The info and confirm buttons are
 * templates that nest element types from the included headers, which is why those headers come
 * before the list. VANTOR_BINDING expands the finished list into the type.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_info_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"

/* Marking is set per entry, not per section: RolesElement is SPARE although RolesTitleLabel, both
   role icons and RivalsRoleLabel after it are USED. CharFullImage is the one ITextureImage here,
   so it is reached through a different interface from the ISpriteImage entries around it. The long
   prefixes separate two pairs of divider glows: the RootNameDivider pair is SPARE, while the
   RootDialogStatsRarityDivider pair is USED along with RarityBgImage. Roles have two fixed icon
   entries, so a third role icon would need a new entry, whereas rivals and abilities use list
   boxes. */
#define ELEMENTS(USED, SPARE)                                  \
  USED(IElement, RootElement)                                  \
  SPARE(IElement, NameElement)                                 \
  SPARE(ISpriteImage, TitleBgImage)                            \
  SPARE(ISpriteImage, DividerTopImage)                         \
  SPARE(ISpriteImage, RootNameDividerTopGlowImage)             \
  USED(ILabel, CharNameLabel)                                  \
  USED(ILabel, CharDescLabel)                                  \
  SPARE(ISpriteImage, DividerBotImage)                         \
  SPARE(ISpriteImage, RootNameDividerBotGlowImage)             \
  SPARE(IElement, DialogElement)                               \
  USED(ITextureImage, CharFullImage)                           \
  USED(IElement, DialogLoreElement)                            \
  SPARE(ISpriteImage, LoreBgImage)                             \
  SPARE(ISpriteImage, LoreTitleBgImage)                        \
  SPARE(ISpriteImage, LoreTitleBgGradImage)                    \
  USED(ILabel, LoreTitleLabel)                                 \
  USED(ILabel, LoreTagsLabel)                                  \
  SPARE(IElement, DialogLoreLoreElement)                       \
  SPARE(ISpriteImage, LoreMaskImage)                           \
  SPARE(IElement, GrdLoreElement)                              \
  USED(ILabel, LoreLabel)                                      \
  SPARE(ISpriteImage, ScrollbarImage)                          \
  SPARE(IElement, SlidingAreaElement)                          \
  SPARE(ISpriteImage, HandleImage)                             \
  SPARE(ILabel, LoreAppearLabel)                               \
  SPARE(IElement, RivalsandrolesElement)                       \
  USED(IElement, KestruneElement)                              \
  SPARE(ISpriteImage, RivalsBgImage)                           \
  SPARE(IElement, RivalsTitleBarElement)                       \
  SPARE(ISpriteImage, RivalsTitleBgImage)                      \
  SPARE(ISpriteImage, RivalsTitleBgGradImage)                  \
  SPARE(IElement, RivalsTitleElement)                          \
  USED(ILabel, RivalsTitleLabel)                               \
  USED(ITemplate<BtnTemplateInfoElements>, InfoRivalsTemplate) \
  USED(IElement, SectionKestruneElement)                       \
  USED(IListBox, RivalsThumbsListBox)                          \
  SPARE(ISpriteImage, RivalsThumbsViewImage)                   \
  SPARE(IElement, GrdRivalsThumbsElement)                      \
  USED(ILabel, RivalsArenaLabel)                               \
  SPARE(IElement, RolesElement)                                \
  SPARE(ISpriteImage, RolesBgImage)                            \
  SPARE(IElement, RolesTitleBarElement)                        \
  SPARE(ISpriteImage, RolesTitleBgImage)                       \
  SPARE(ISpriteImage, RolesTitleBgGradImage)                   \
  USED(ILabel, RolesTitleLabel)                                \
  SPARE(IElement, SectionRoleElement)                          \
  SPARE(IElement, RivalsIconsElement)                          \
  USED(ISpriteImage, IconRole1Image)                           \
  USED(ISpriteImage, IconRole2Image)                           \
  USED(ILabel, RivalsRoleLabel)                                \
  USED(IElement, AbilitiesElement)                             \
  USED(ISpriteImage, AbilitiesBgImage)                         \
  SPARE(ISpriteImage, AbilitiesTitleBgImage)                   \
  SPARE(ISpriteImage, AbilitiesTitleBgGradImage)               \
  USED(ILabel, AbilitiesTitleLabel)                            \
  SPARE(IElement, AbilitiesListElement)                        \
  SPARE(ISpriteImage, AbilitiesListViewImage)                  \
  USED(IListBox, AbilitiesListListBox)                         \
  SPARE(ISpriteImage, ScrollbarAbilitiesImage)                 \
  SPARE(IElement, SlidingAreaAbilitiesElement)                 \
  SPARE(ISpriteImage, HandleAbilitiesImage)                    \
  SPARE(IElement, StatsElement)                                \
  USED(ISpriteImage, SubInfoBgImage)                           \
  USED(IButton, RarityButton)                                  \
  USED(ISpriteImage, RarityBgImage)                            \
  USED(ILabel, RarityLabel)                                    \
  USED(ISpriteImage, RootDialogStatsRarityDividerTopGlowImage) \
  USED(ISpriteImage, RootDialogStatsRarityDividerBotGlowImage) \
  SPARE(IElement, HlgStatsElement)                             \
  USED(IElement, RankElement)                                  \
  USED(ILabel, RankLabel)                                      \
  USED(ILabel, StatsRankTitleLabel)                            \
  USED(IElement, PowerElement)                                 \
  USED(ILabel, PowerLabel)                                     \
  USED(ILabel, PowerTitleLabel)                                \
  SPARE(IElement, ClassElement)                                \
  USED(ILabel, ClassTitleLabel)                                \
  USED(IButton, IconClassButton)                               \
  USED(ISpriteImage, IconClassImage)                           \
  USED(ILabel, ClassLabel)                                     \
  USED(ILabel, StatusLabel)                                    \
  USED(ITemplate<BtnTemplatePrimaryElements>, BtnConfirmTemplate)
/* Moving an entry between SPARE and USED changes only which macro receives it; its type and name
   arguments stay the same. StatsElement, for example, now goes through the second parameter and
   would go through the first after such a change. Before marking a USED entry SPARE, look for code
   that names it. The includes have to precede the ELEMENTS definition: a nested binding header
   that defines and undefines the same macro would otherwise remove this list before it reaches
   this line. */
VANTOR_BINDING(CharacterInfoElements, "ui_character_info", ELEMENTS)
#undef ELEMENTS
