#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// Cobbles, bricks, planks and the like from a row of "Patterns": grey, to be tinted by what shows
/// it, and without a seam where it repeats.
Pellix::Picture DrawPattern(const ArtRow& row);

}  // namespace Vantor
