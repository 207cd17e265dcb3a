#pragma once

#include "platform/rendering/picture.h"

namespace Vantor {

/// A white disc for particles. `softness`: the share of its radius on which it fades, 0 to 1.
Pellix::Picture DrawSoftDisc(float softness);

}  // namespace Vantor
