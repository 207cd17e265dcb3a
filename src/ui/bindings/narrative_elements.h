/*
 * Lists the elements of "ui_narrative" for NarrativeElements, with a title and a body label as its
 * text.
 */
#pragma once

#include "ui/bindings/binding.h"

/* The seven sprite images go to SPARE; the root, NarrativeElement and the two labels go to USED. */
#define ELEMENTS(USED, SPARE)           \
  USED(IElement, RootElement)           \
  USED(IElement, NarrativeElement)      \
  SPARE(ISpriteImage, BgGlowImage)      \
  SPARE(ISpriteImage, BgImage)          \
  SPARE(ISpriteImage, BgBodyImage)      \
  SPARE(ISpriteImage, BgInnerGlowImage) \
  SPARE(ISpriteImage, HeaderImage)      \
  SPARE(ISpriteImage, HeaderGradImage)  \
  SPARE(ISpriteImage, BgStrokeImage)    \
  USED(ILabel, TitleLabel)              \
  USED(ILabel, BodyLabel)
/* No ITemplate entry appears in the list, so binding.h is the one header it needs. */
VANTOR_BINDING(NarrativeElements, "ui_narrative", ELEMENTS)
#undef ELEMENTS
