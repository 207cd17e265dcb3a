#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_close_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"

#define ELEMENTS(USED, SPARE)                                                      \
  USED(IElement, RootElement)                                                      \
  USED(IElement, CharacterTeamMemberElement)                                       \
  SPARE(ISpriteImage, MemberSelectedImage)                                         \
  USED(ISpriteImage, MemberFatiguedImage)                                          \
  USED(ITextureImage, MemberImage)                                                 \
  USED(IButton, MemberButton)                                                      \
  USED(IButton, BtnSlotButton)                                                     \
  SPARE(ISpriteImage, SlotBgImage)                                                 \
  SPARE(ISpriteImage, SlotBgStrokeImage)                                           \
  USED(ILabel, SlotNumberLabel)                                                    \
  SPARE(ISpriteImage, CardStrokeGlowRightImage)                                    \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerGradientImage)                       \
  SPARE(ISpriteImage, CardStrokeGlowRightInnerImage)                               \
  SPARE(ISpriteImage, CardStrokeGlowLeftImage)                                     \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerGradientImage)                        \
  SPARE(ISpriteImage, CardStrokeGlowLeftInnerImage)                                \
  SPARE(ISpriteImage, CardStrokeGlowBotImage)                                      \
  SPARE(ISpriteImage, BtnSlotCardStrokeGlowBotCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowBotInnerImage)                                 \
  SPARE(ISpriteImage, CardStrokeGlowTopImage)                                      \
  SPARE(ISpriteImage, BtnSlotCardStrokeGlowTopCardStrokeGlowTopInnerGradientImage) \
  SPARE(ISpriteImage, CardStrokeGlowTopInnerImage)                                 \
  USED(IElement, NameElement)                                                      \
  SPARE(ISpriteImage, TitleBgImage)                                                \
  USED(ILabel, CharNameLabel)                                                      \
  USED(IElement, MemberInfoElement)                                                \
  USED(ISpriteImage, MemberClassImage)                                             \
  USED(ILabel, MemberPowerLabel)                                                   \
  USED(ITemplate<BtnTemplatePrimarySmallIconElements>, BtnHealTemplate)            \
  USED(ITemplate<BtnTemplateCloseElements>, BtnRemoveTemplate)
VANTOR_BINDING(TemplateCharacterTeamMemberElements, "ui_template_character_team_member", ELEMENTS)
#undef ELEMENTS
