#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The sides of a cubemap, one above the other, from a row of "Skies".
Pellix::Picture DrawSky(const ArtRow& row);

}  // namespace Vantor
