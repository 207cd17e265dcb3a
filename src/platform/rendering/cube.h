#pragma once

#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// Of size 1 around the origin, each side with a whole texture. Everybody shares it.
Ref<Mesh> GetCubeMesh();

}  // namespace Pellix::inline Platform
