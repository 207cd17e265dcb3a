#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// Draws the light on the ground, seen from above: even light, with brighter pools under lamps.
/// `row`: a row of "Lightmaps".
Pellix::Picture DrawLightmap(const ArtRow& row);

/// Converts a point of a model to a point of the lightmap. `area`: lowest x and z, width, depth.
Pellix::Vector2 GetLightmapCoordinate(const Pellix::Vector4& area, const Pellix::Vector3& point);

}  // namespace Vantor
