/*
 * Builds the CelebrationCharacterRankUpElements type for the rank-up celebration screen from one
 * list of interface type and name pairs. ELEMENTS takes two other macros as parameters and calls
 * one of them per pair, so the list holds no behaviour of its own. VANTOR_BINDING receives the
 * list by name, together with the new type's name and the string
 * "ui_celebration_character_rank_up", and supplies what USED and SPARE stand for. The root, the
 * dialog, two labels, the character card and the continue button are USED; the title, the divider
 * images and the burst effect elements are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/template_character_card_elements.h"

/* Each entry but the last ends in a backslash because the whole list is one logical line, so
   appending an entry means adding a backslash to the one before it. A // comment inside would
   swallow the entries after it, since lines are joined before comments are stripped. A templated
   type passes as one macro argument only while it has no comma:
   ITemplate<BtnTemplatePrimaryElements> is fine, but a type like Pair<A, B> would split in two.
   Parts that recur in the bursts carry a path prefix to stay distinct, as in
   DialogVfxBurstPrimaryFlashCoreElement and DialogVfxBurstSecondaryFlashCoreElement. */
#define ELEMENTS(USED, SPARE)                                          \
  USED(IElement, RootElement)                                          \
  USED(IElement, DialogElement)                                        \
  SPARE(ISpriteImage, DimImage)                                        \
  SPARE(ISpriteImage, MiddleImage)                                     \
  SPARE(IElement, TitleElement)                                        \
  SPARE(ISpriteImage, TitleBgImage)                                    \
  SPARE(ISpriteImage, DividerTopImage)                                 \
  SPARE(ISpriteImage, DividerTopGlowImage)                             \
  USED(ILabel, CharNameLabel)                                          \
  USED(ILabel, MessageLabel)                                           \
  SPARE(ISpriteImage, DividerBotImage)                                 \
  SPARE(ISpriteImage, DividerBotGlowImage)                             \
  SPARE(IElement, VfxBurstTitleElement)                                \
  SPARE(IElement, DialogTitleVfxBurstTitleFlashCoreElement)            \
  SPARE(IElement, DialogTitleVfxBurstTitleFlashCoreBurstElement)       \
  SPARE(IElement, DialogTitleVfxBurstTitleFlashBangElement)            \
  SPARE(IElement, DialogTitleVfxBurstTitleFlashGasElement)             \
  SPARE(IElement, FlashElectricLeftElement)                            \
  SPARE(IElement, FlashElectricRightElement)                           \
  SPARE(IElement, BurstDotsPrimaryLeftElement)                         \
  SPARE(IElement, BurstDotsPrimaryRightElement)                        \
  SPARE(IElement, BurstDotsSecondaryLeftElement)                       \
  SPARE(IElement, BurstDotsSecondaryRightElement)                      \
  SPARE(IElement, DialogTitleVfxBurstTitleBurstDotsBlinkElement)       \
  SPARE(IElement, BurstSmokeLeftElement)                               \
  SPARE(IElement, BurstSmokeRightElement)                              \
  SPARE(IElement, DialogTitleVfxBurstTitleLoopGlowElement)             \
  SPARE(IElement, DialogTitleVfxBurstTitleLoopRaysElement)             \
  SPARE(IElement, LoopDustLeftElement)                                 \
  SPARE(IElement, LoopDustRightElement)                                \
  USED(ITemplate<TemplateCharacterCardElements>, CardTemplate)         \
  SPARE(ISpriteImage, FlashImage)                                      \
  USED(ITemplate<BtnTemplatePrimaryElements>, ContinueTemplate)        \
  SPARE(IElement, VfxBurstPrimaryElement)                              \
  SPARE(IElement, DialogVfxBurstPrimaryFlashCoreElement)               \
  SPARE(IElement, DialogVfxBurstPrimaryFlashCoreBurstElement)          \
  SPARE(IElement, DialogVfxBurstPrimaryFlashBangElement)               \
  SPARE(IElement, DialogVfxBurstPrimaryFlashGasElement)                \
  SPARE(IElement, DialogVfxBurstPrimaryFlashElectricElement)           \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsSoftLimitElement)      \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsSoftConstantElement)   \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsPrimaryElement)        \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsSecondaryElement)      \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsWhiteElement)          \
  SPARE(IElement, DialogVfxBurstPrimaryBurstDotsBlinkElement)          \
  SPARE(IElement, DialogVfxBurstPrimaryBurstSmokeElement)              \
  SPARE(IElement, DialogVfxBurstPrimaryLoopGlowElement)                \
  SPARE(IElement, DialogVfxBurstPrimaryLoopRaysElement)                \
  SPARE(IElement, DialogVfxBurstPrimaryLoopDustElement)                \
  SPARE(IElement, VfxBurstSecondaryElement)                            \
  SPARE(IElement, DialogVfxBurstSecondaryFlashCoreElement)             \
  SPARE(IElement, DialogVfxBurstSecondaryFlashCoreBurstElement)        \
  SPARE(IElement, DialogVfxBurstSecondaryFlashBangElement)             \
  SPARE(IElement, DialogVfxBurstSecondaryFlashGasElement)              \
  SPARE(IElement, DialogVfxBurstSecondaryFlashElectricElement)         \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsSoftLimitElement)    \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsSoftConstantElement) \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsPrimaryElement)      \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsSecondaryElement)    \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsWhiteElement)        \
  SPARE(IElement, DialogVfxBurstSecondaryBurstDotsBlinkElement)        \
  SPARE(IElement, DialogVfxBurstSecondaryBurstSmokeElement)            \
  SPARE(IElement, DialogVfxBurstSecondaryLoopGlowElement)              \
  SPARE(IElement, DialogVfxBurstSecondaryLoopRaysElement)              \
  SPARE(IElement, DialogVfxBurstSecondaryLoopDustElement)
/* ELEMENTS is passed without parentheses, so it is not expanded as an argument; it expands only
   where the macro body calls it with two macro names. USED(ILabel, CharNameLabel) then becomes a
   call of whichever macro was given first, with ILabel and CharNameLabel as its arguments. The
   #undef has to stay after this line, and it lets the next binding header define its own ELEMENTS
   without a redefinition clash. */
VANTOR_BINDING(CelebrationCharacterRankUpElements, "ui_celebration_character_rank_up", ELEMENTS)
#undef ELEMENTS
