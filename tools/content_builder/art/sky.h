#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The sides of a cubemap, one above the other, from a row of "Skies".
Pellix::Picture DrawSky(const ArtRow& row);

/// The side of a cubemap that lies in a direction, and the point on it, from (0, 0) to (1, 1).
std::pair<int, Pellix::Vector2> FindOnSky(const Pellix::Vector3& direction);

}  // namespace Vantor
