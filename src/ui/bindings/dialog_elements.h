/*
 * Binds one DialogElements type that carries five dialog layouts side by side: graphic, text, text
 * without a title, graphic message and small graphic message. Each layout has its own container,
 * background and body label, so the same message text has a different target entry in each. The
 * first three also have a confirm button with its label; the two message layouts have none. The
 * layout containers are SPARE, while body labels, confirm buttons and generic item images are
 * USED. The list itself does not select a layout.
 */
#pragma once

#include "ui/bindings/binding.h"

/* Body labels follow two naming styles, so one cannot be worked out from another: GraphicBodyLabel
   is short, but the text layout has DialogTextTextContentTextBodyLabel. The long form spells out
   the parents because the last part, TextBodyLabel, occurs in the no-title layout as well. Title
   labels exist just for the graphic and text layouts. The USED images are the three ending in
   ItemGenericImage, in the graphic layout and both message layouts; DialogGraphicImageImage and
   DialogTextImageImage are SPARE. */
#define ELEMENTS(USED, SPARE)                                                        \
  USED(IElement, RootElement)                                                        \
  USED(IElement, DialogElement)                                                      \
  SPARE(IElement, GraphicElement)                                                    \
  SPARE(ISpriteImage, DialogGraphicBgImage)                                          \
  SPARE(ISpriteImage, DialogGraphicBgBgHoleImage)                                    \
  SPARE(ISpriteImage, DialogGraphicBgBgFullImage)                                    \
  USED(ILabel, GraphicTitleLabel)                                                    \
  SPARE(IElement, GraphicContentElement)                                             \
  USED(ILabel, GraphicBodyLabel)                                                     \
  USED(ISpriteImage, DialogGraphicGraphicContentItemGenericImage)                    \
  SPARE(ISpriteImage, DialogGraphicImageImage)                                       \
  USED(IButton, GraphicConfirmButton)                                                \
  SPARE(IElement, DialogGraphicGraphicConfirmButtonBgElement)                        \
  SPARE(ISpriteImage, DialogGraphicGraphicConfirmButtonBgButtonBgImage)              \
  SPARE(ISpriteImage, DialogGraphicGraphicConfirmButtonBgButtonBgFrameImage)         \
  USED(ILabel, GraphicConfirmLabel)                                                  \
  SPARE(IElement, TextElement)                                                       \
  SPARE(ISpriteImage, DialogTextBgImage)                                             \
  SPARE(ISpriteImage, DialogTextBgBgHoleImage)                                       \
  SPARE(ISpriteImage, DialogTextBgBgFullImage)                                       \
  USED(ILabel, TextTitleLabel)                                                       \
  SPARE(IElement, TextContentElement)                                                \
  USED(ILabel, DialogTextTextContentTextBodyLabel)                                   \
  SPARE(ISpriteImage, DialogTextImageImage)                                          \
  USED(IButton, TextConfirmButton)                                                   \
  SPARE(IElement, DialogTextTextConfirmButtonBgElement)                              \
  SPARE(ISpriteImage, DialogTextTextConfirmButtonBgButtonBgImage)                    \
  SPARE(ISpriteImage, DialogTextTextConfirmButtonBgButtonBgFrameImage)               \
  USED(ILabel, TextConfirmLabel)                                                     \
  SPARE(IElement, TextNoTitleElement)                                                \
  SPARE(ISpriteImage, DialogTextNoTitleBgImage)                                      \
  SPARE(ISpriteImage, DialogTextNoTitleBgBgHoleImage)                                \
  SPARE(ISpriteImage, DialogTextNoTitleBgBgFullImage)                                \
  SPARE(IElement, TextNoTitleContentElement)                                         \
  USED(ILabel, DialogTextNoTitleTextNoTitleContentTextBodyLabel)                     \
  USED(IButton, TextNoTitleConfirmButton)                                            \
  SPARE(IElement, DialogTextNoTitleTextNoTitleConfirmButtonBgElement)                \
  SPARE(ISpriteImage, DialogTextNoTitleTextNoTitleConfirmButtonBgButtonBgImage)      \
  SPARE(ISpriteImage, DialogTextNoTitleTextNoTitleConfirmButtonBgButtonBgFrameImage) \
  USED(ILabel, TextNoTitleConfirmLabel)                                              \
  SPARE(IElement, MsgGraphicElement)                                                 \
  SPARE(ISpriteImage, DialogMsgGraphicBgImage)                                       \
  USED(ISpriteImage, DialogMsgGraphicItemGenericImage)                               \
  USED(ILabel, DialogMsgGraphicMsgGraphicBodyLabel)                                  \
  SPARE(IElement, MsgGraphicSmallElement)                                            \
  SPARE(ISpriteImage, DialogMsgGraphicSmallBgImage)                                  \
  USED(ISpriteImage, DialogMsgGraphicSmallItemGenericImage)                          \
  USED(ILabel, DialogMsgGraphicSmallMsgGraphicBodyLabel)
/* Code that fills a dialog has to keep to the entries of one layout. For the text layout these are
   TextTitleLabel, DialogTextTextContentTextBodyLabel, TextConfirmButton and TextConfirmLabel;
   using GraphicConfirmButton with them would refer to another layout's button. The layouts share
   the same interface types, IButton and ILabel, so the type check does not catch such a mix. */
VANTOR_BINDING(DialogElements, "ui_dialog", ELEMENTS)
#undef ELEMENTS
