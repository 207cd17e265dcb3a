#pragma once

/// The effects around the title of a battle's result, shared by two bindings.
#define BATTLE_END_TITLE_SHINE(SPARE)                         \
  SPARE(IElement, VfxTitleShineVictoryElement)                \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareCoreElement)  \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareHorizElement) \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareGlowElement)  \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareRingElement)  \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareRaysElement)  \
  SPARE(IElement, TitleVfxTitleShineVictoryBokehLeftElement)  \
  SPARE(IElement, TitleVfxTitleShineVictoryBokehRightElement) \
  SPARE(IElement, TitleVfxTitleShineVictoryFlareLinesElement) \
  SPARE(IElement, TitleVfxTitleShineVictoryHexagons1Element)  \
  SPARE(IElement, TitleVfxTitleShineVictoryHexagons2Element)  \
  SPARE(IElement, TitleVfxTitleShineVictoryHexagons3Element)  \
  SPARE(IElement, TitleVfxTitleShineVictoryHexagons4Element)  \
  SPARE(IElement, VfxTitleShineDefeatElement)                 \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareCoreElement)   \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareHorizElement)  \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareGlowElement)   \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareRingElement)   \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareRaysElement)   \
  SPARE(IElement, TitleVfxTitleShineDefeatBokehLeftElement)   \
  SPARE(IElement, TitleVfxTitleShineDefeatBokehRightElement)  \
  SPARE(IElement, TitleVfxTitleShineDefeatFlareLinesElement)  \
  SPARE(IElement, TitleVfxTitleShineDefeatHexagons1Element)   \
  SPARE(IElement, TitleVfxTitleShineDefeatHexagons2Element)   \
  SPARE(IElement, TitleVfxTitleShineDefeatHexagons3Element)   \
  SPARE(IElement, TitleVfxTitleShineDefeatHexagons4Element)
