/*
 * Gives one list of edge, flare and dust elements to three effect bindings, with the root as the
 * one USED entry. Edges and dust come in four sides; flares exist for top and bottom, each with a
 * burst and a lines element.
 */
#pragma once

#include "ui/bindings/binding.h"

// Shared by three sizes of an effect around buttons and cards.
#define ELEMENTS(USED, SPARE)              \
  USED(IElement, RootElement)              \
  SPARE(IElement, VfxEdgeTopElement)       \
  SPARE(IElement, VfxEdgeBotElement)       \
  SPARE(IElement, VfxEdgeLeftElement)      \
  SPARE(IElement, VfxEdgeRightElement)     \
  SPARE(IElement, VfxFlareTopBurstElement) \
  SPARE(IElement, VfxFlareTopLinesElement) \
  SPARE(IElement, VfxFlareBotBurstElement) \
  SPARE(IElement, VfxFlareBotLinesElement) \
  SPARE(IElement, VfxDustTopElement)       \
  SPARE(IElement, VfxDustBotElement)       \
  SPARE(IElement, VfxDustLeftElement)      \
  SPARE(IElement, VfxDustRightElement)
VANTOR_BINDING(VfxBtnRankUpElements, "vfx_btn_rank_up", ELEMENTS)
VANTOR_BINDING(VfxBtnRankUp200Elements, "vfx_btn_rank_up_200", ELEMENTS)
VANTOR_BINDING(VfxBtnRankUpCardElements, "vfx_btn_rank_up_card", ELEMENTS)
#undef ELEMENTS
