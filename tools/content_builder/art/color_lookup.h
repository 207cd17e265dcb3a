#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// The slices of a 3D colour table, one above the other, from a row of "ColorLookups".
Pellix::Picture DrawColorLookup(const ArtRow& row);
/// Like `DrawColorLookup`, from a picture that has the slices side by side, as image editors export
/// it. Throws an `ArgumentException` for a picture of another shape.
Pellix::Picture ReadColorLookup(const std::string& name, const Pellix::Picture& picture);

}  // namespace Vantor
