/*
 * Declares the binding for the roles UI, which explains five roles with a diagram of icons and
 * arrows and a text block for each role. The list macro holds the rows and VANTOR_BINDING expands
 * them into RolesElements. Only the root and the eleven labels are tagged USED; the diagram and
 * the containers are SPARE.
 */
#pragma once

#include "ui/bindings/binding.h"

/* Each role repeats the same five rows: container, title container, title background, title label
   and description label. The digit ties a block together but does not always sit in the same
   place, so role 3 has Role3Element as its container and RoleTitle3Label and RoleDescription3Label
   as its text. A sixth role would need such a block plus an icon row, and an arrow row if the
   diagram keeps one arrow per role. */
#define ELEMENTS(USED, SPARE)            \
  USED(IElement, RootElement)            \
  SPARE(IElement, RolesElement)          \
  SPARE(IElement, TextElement)           \
  USED(ILabel, TextLabel)                \
  SPARE(IElement, DiagramElement)        \
  SPARE(IElement, IconsElement)          \
  SPARE(ISpriteImage, Role1Image)        \
  SPARE(ISpriteImage, Role2Image)        \
  SPARE(ISpriteImage, Role3Image)        \
  SPARE(ISpriteImage, Role4Image)        \
  SPARE(ISpriteImage, Role5Image)        \
  SPARE(IElement, ArrowsElement)         \
  SPARE(ISpriteImage, Arrow1Image)       \
  SPARE(ISpriteImage, Arrow2Image)       \
  SPARE(ISpriteImage, Arrow3Image)       \
  SPARE(ISpriteImage, Arrow4Image)       \
  SPARE(ISpriteImage, Arrow5Image)       \
  SPARE(IElement, Role1Element)          \
  SPARE(IElement, RoleTitle1Element)     \
  SPARE(ISpriteImage, RoleTitleBg1Image) \
  USED(ILabel, RoleTitle1Label)          \
  USED(ILabel, RoleDescription1Label)    \
  SPARE(IElement, Role2Element)          \
  SPARE(IElement, RoleTitle2Element)     \
  SPARE(ISpriteImage, RoleTitleBg2Image) \
  USED(ILabel, RoleTitle2Label)          \
  USED(ILabel, RoleDescription2Label)    \
  SPARE(IElement, Role3Element)          \
  SPARE(IElement, RoleTitle3Element)     \
  SPARE(ISpriteImage, RoleTitleBg3Image) \
  USED(ILabel, RoleTitle3Label)          \
  USED(ILabel, RoleDescription3Label)    \
  SPARE(IElement, Role4Element)          \
  SPARE(IElement, RoleTitle4Element)     \
  SPARE(ISpriteImage, RoleTitleBg4Image) \
  USED(ILabel, RoleTitle4Label)          \
  USED(ILabel, RoleDescription4Label)    \
  SPARE(IElement, Role5Element)          \
  SPARE(IElement, RoleTitle5Element)     \
  SPARE(ISpriteImage, RoleTitleBg5Image) \
  USED(ILabel, RoleTitle5Label)          \
  USED(ILabel, RoleDescription5Label)
VANTOR_BINDING(RolesElements, "ui_roles", ELEMENTS)
#undef ELEMENTS
