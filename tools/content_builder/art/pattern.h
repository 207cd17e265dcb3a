#pragma once

#include "art/art_row.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// A picture of cobbles, bricks, planks or the like, from a row of "Patterns". It is grey, so that
/// materials can tint it, and repeats without a seam.
Pellix::Picture DrawPattern(const ArtRow& row);

}  // namespace Vantor
