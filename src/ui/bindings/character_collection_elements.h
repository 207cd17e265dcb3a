/*
 * Describes the character collection screen as a typed element list and turns it into
 * CharacterCollectionElements. Four entries are USED: the root, the list box of character cards,
 * the total power label and the filter container. Backgrounds, scrollbar parts, fades and masks
 * are SPARE, and so are the controls of the filter area.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_text_icon_end_elements.h"

/* FilterElement is USED while BtnFilterTemplate, FilterListBox and ClearFilterListBox are SPARE,
   so code that is to drive the filter controls has to look at their marking first.
   BtnTemplateTextIconEndElements is named by a SPARE entry alone, so its include matters only as
   far as the SPARE expansion uses the type. */
#define ELEMENTS(USED, SPARE)                                         \
  USED(IElement, RootElement)                                         \
  SPARE(IElement, BgElement)                                          \
  SPARE(ISpriteImage, BgImage)                                        \
  SPARE(ISpriteImage, BgGroundImage)                                  \
  SPARE(IElement, CharSelectElement)                                  \
  USED(IListBox, CharacterCardsListBox)                               \
  SPARE(ISpriteImage, CharacterViewPortImage)                         \
  SPARE(IElement, GrdCharactersElement)                               \
  SPARE(ISpriteImage, GradeFadeoutBotImage)                           \
  SPARE(IElement, FadeoutElement)                                     \
  SPARE(ISpriteImage, GradeFadeoutImage)                              \
  SPARE(ISpriteImage, ScrollbarImage)                                 \
  SPARE(IElement, SlidingAreaElement)                                 \
  SPARE(ISpriteImage, HandleImage)                                    \
  SPARE(IElement, PowerElement)                                       \
  SPARE(ISpriteImage, PowerBgImage)                                   \
  USED(ILabel, TotalPowerLabel)                                       \
  USED(IElement, FilterElement)                                       \
  SPARE(ITemplate<BtnTemplateTextIconEndElements>, BtnFilterTemplate) \
  SPARE(IListBox, FilterListBox)                                      \
  SPARE(ISpriteImage, FilterDropdownViewportImage)                    \
  SPARE(IElement, GrdFiltersElement)                                  \
  SPARE(IListBox, ClearFilterListBox)                                 \
  SPARE(ISpriteImage, ClearFilterViewportImage)                       \
  SPARE(IElement, GrdClearFilterElement)                              \
  SPARE(ISpriteImage, FillMaskImage)                                  \
  SPARE(ISpriteImage, CutoutMaskImage)
/* The type name and the string are separate arguments, and nothing in this header derives one from
   the other, so renaming one leaves the other as it was. */
VANTOR_BINDING(CharacterCollectionElements, "ui_character_collection", ELEMENTS)
#undef ELEMENTS
