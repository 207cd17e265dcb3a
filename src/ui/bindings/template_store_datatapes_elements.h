/*
 * Declares a store binding that relies on a list box, VlgItemListListBox, and names no nested
 * template type. The item label and the timer are USED beside it; the background, stroke and name
 * plate images are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

#define ELEMENTS(USED, SPARE)                  \
  USED(IElement, RootElement)                  \
  SPARE(IElement, StoreDatatapesElement)       \
  SPARE(ISpriteImage, StoreDatatapesBgImage)   \
  SPARE(ISpriteImage, StoreDatatapesBgBgImage) \
  SPARE(ISpriteImage, BgTopImage)              \
  SPARE(ISpriteImage, BgStrokeImage)           \
  SPARE(IElement, TextElement)                 \
  SPARE(ISpriteImage, NamePlateBgImage)        \
  USED(ILabel, ItemLabel)                      \
  USED(IListBox, VlgItemListListBox)           \
  USED(IElement, TimerElement)                 \
  SPARE(ISpriteImage, TimerBgImage)            \
  USED(ILabel, TimerLabel)
VANTOR_BINDING(TemplateStoreDatatapesElements, "ui_template_store_datatapes", ELEMENTS)
#undef ELEMENTS
