#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The slices of a cube of colours, one above the other, from a row of "ColorLookups".
Pellix::Picture DrawColorLookup(const ArtRow& row);

}  // namespace Vantor
