/*
 * Declares the binding for the PVP rivals UI, which sets a player against a rival and adds an
 * introduction, a reward and a timer. The elements are kept in one list macro, and VANTOR_BINDING
 * receives that list along with the type name and the UI string. Fifteen of the 44 rows are tagged
 * USED: the root, the labels, both avatars and the reward image. The containers, buttons, glows
 * and strokes are tagged SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The player and rival sides have eleven rows each and the same four USED kinds: name, avatar, win
   count and win label. Their order differs, because the player side lists its info rows before its
   win rows and the rival side does the reverse. The third player row is PlayerInfoElement while
   the third rival row is WinInforivalElement, so match the sides by name and not by position. The
   two stroke images both end in StrokePlayerImage, and only their longer prefixes keep the names
   distinct. */
#define ELEMENTS(USED, SPARE)                                   \
  USED(IElement, RootElement)                                   \
  SPARE(IElement, UiElement)                                    \
  SPARE(IElement, VfxVsElement)                                 \
  SPARE(IElement, CoreElement)                                  \
  SPARE(IElement, Rays1Element)                                 \
  SPARE(IElement, Rays2Element)                                 \
  SPARE(IElement, IntroductionElement)                          \
  USED(ILabel, IntroductionLabel)                               \
  SPARE(IElement, MatchupElement)                               \
  SPARE(IElement, VsElement)                                    \
  SPARE(ISpriteImage, ShadowImage)                              \
  SPARE(ISpriteImage, GlowLineImage)                            \
  SPARE(ISpriteImage, GlowLineInnerImage)                       \
  SPARE(ISpriteImage, GlowBallImage)                            \
  SPARE(ISpriteImage, GlowBall2Image)                           \
  USED(ILabel, VsLabel)                                         \
  SPARE(IButton, PlayerButton)                                  \
  SPARE(ISpriteImage, PlayerBgImage)                            \
  SPARE(IElement, PlayerInfoElement)                            \
  USED(ILabel, PlayerNameLabel)                                 \
  SPARE(ISpriteImage, PlayerPicImage)                           \
  USED(ISpriteImage, PlayerAvatarImage)                         \
  SPARE(ISpriteImage, WinningPlayerImage)                       \
  SPARE(ISpriteImage, MatchupPlayerPlayerInfoStrokePlayerImage) \
  SPARE(IElement, WinInfoElement)                               \
  USED(ILabel, PlayerWinCountLabel)                             \
  USED(ILabel, PlayerWinLabel)                                  \
  SPARE(IButton, RivalButton)                                   \
  SPARE(ISpriteImage, RivalBgImage)                             \
  SPARE(IElement, WinInforivalElement)                          \
  USED(ILabel, RivalWinCountLabel)                              \
  USED(ILabel, RivalWinLabel)                                   \
  SPARE(IElement, RivalInfoElement)                             \
  USED(ILabel, RivalNameLabel)                                  \
  SPARE(ISpriteImage, RivalPicImage)                            \
  USED(ISpriteImage, RivalAvatarImage)                          \
  SPARE(ISpriteImage, WinningRivalImage)                        \
  SPARE(ISpriteImage, MatchupRivalRivalInfoStrokePlayerImage)   \
  SPARE(IElement, RewardElement)                                \
  USED(ILabel, RewardLabel)                                     \
  USED(ISpriteImage, RewardImage)                               \
  USED(ILabel, RewardCountLabel)                                \
  SPARE(IElement, TimerElement)                                 \
  USED(ILabel, TimerLabel)
/* The list expands here, and the #undef that follows frees the name ELEMENTS. Without it, the next
   header with a different list would redefine the macro incompatibly. */
VANTOR_BINDING(PvpRivalsElements, "ui_pvp_rivals", ELEMENTS)
#undef ELEMENTS
