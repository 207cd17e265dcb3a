#pragma once

#include "ui/bindings/binding.h"
#include "ui/bindings/btn_template_info_elements.h"

#define ELEMENTS(USED, SPARE)                                 \
  USED(IElement, RootElement)                                 \
  USED(IButton, ScrimButton)                                  \
  USED(ISpriteImage, BlurImage)                               \
  USED(IElement, PopupElement)                                \
  SPARE(ISpriteImage, PopupBgImage)                           \
  SPARE(ISpriteImage, PopupBgSquareImage)                     \
  SPARE(ISpriteImage, PopupBgGradImage)                       \
  SPARE(ISpriteImage, PopupTitleBgBackImage)                  \
  SPARE(ISpriteImage, GradientMaskImage)                      \
  SPARE(ISpriteImage, PopupTitleBgImage)                      \
  USED(IElement, PopupTitle2RowElement)                       \
  SPARE(ILabel, PopupTitle2RowPrimaryLabel)                   \
  SPARE(ILabel, PopupTitle2RowPrimaryCharacterLabel)          \
  SPARE(ILabel, PopupTitle2RowSecondaryLabel)                 \
  SPARE(ISpriteImage, NameImage)                              \
  SPARE(ISpriteImage, TitleBgSolidImage)                      \
  SPARE(ISpriteImage, TitleBgImage)                           \
  SPARE(ISpriteImage, DividerTopImage)                        \
  SPARE(ISpriteImage, DividerTopGlowImage)                    \
  SPARE(ISpriteImage, DividerBotImage)                        \
  SPARE(ISpriteImage, DividerBotGlowImage)                    \
  SPARE(IElement, TitleElement)                               \
  USED(IElement, IconElement)                                 \
  USED(ISpriteImage, IconImage)                               \
  USED(ILabel, PopupTitleLabel)                               \
  USED(ITemplate<BtnTemplateInfoElements>, InfoPopupTemplate) \
  USED(IButton, CloseButton)                                  \
  SPARE(ISpriteImage, IconCloseImage)                         \
  USED(IButton, BackButton)                                   \
  SPARE(ISpriteImage, IconBackBgImage)                        \
  SPARE(ISpriteImage, IconBackImage)                          \
  USED(ILabel, PopupTitleBackLabel)                           \
  SPARE(ISpriteImage, FillMaskImage)
VANTOR_BINDING(TemplatePopupElements, "ui_template_popup", ELEMENTS)
#undef ELEMENTS
