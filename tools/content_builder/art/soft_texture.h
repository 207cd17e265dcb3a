#pragma once

#include "platform/rendering/picture.h"

namespace Vantor {

/// A white disc for particles, or a scrap that has turned in the air. `softness`: the share of its
/// radius on which it fades, 0 to 1.
Pellix::Picture DrawParticle(float softness, bool is_square);

}  // namespace Vantor
