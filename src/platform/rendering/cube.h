#pragma once

#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// Of size 1 around the origin, each side with a whole texture. One mesh, shared by all users.
Ref<Mesh> GetCubeMesh();

}  // namespace Pellix::inline Platform
