#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The light on the ground, seen from above, from a row of "Lightmaps": even, with brighter pools
/// under lamps.
Pellix::Picture DrawLightmap(const ArtRow& row);

/// The point of the lightmap for a point of the world. `area`: least x and z, width and depth.
Pellix::Vector2 GetLightmapCoordinate(const Pellix::Vector4& area, const Pellix::Vector3& point);

}  // namespace Vantor
