#pragma once

#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// A cube of size 1 around the origin, with the whole texture on each side. All callers share it.
Ref<Mesh> GetCubeMesh();

}  // namespace Pellix::inline Platform
