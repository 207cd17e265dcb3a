#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The light that lies on the ground, seen from above, from a row of "Lightmaps": the same
/// everywhere, and pools of it under lamps.
Pellix::Picture DrawLightmap(const ArtRow& row);

/// Where a point of the world lies in it. `area`: least x and z, width and depth.
Pellix::Vector2 GetLightmapCoordinate(const Pellix::Vector4& area, const Pellix::Vector3& point);

}  // namespace Vantor
