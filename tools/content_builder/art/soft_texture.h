#pragma once

#include "platform/rendering/picture.h"

namespace Vantor {

/// A white disc for particles, or a tilted square. `softness`: the share of the radius over which
/// the edge fades, 0 to 1.
Pellix::Picture DrawParticle(float softness, bool is_square);

}  // namespace Vantor
