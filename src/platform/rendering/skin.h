#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <tuple>

#include "platform/math/bounds.h"

namespace Pellix::inline Platform {

/// Which bones move a vertex, and how much each: the weights add up to 255.
struct BoneWeights {
  std::array<uint8_t, 4> Bones = {};
  std::array<uint8_t, 4> Weights = {255, 0, 0, 0};
};

/// A scene object that moves a part of a mesh.
struct Bone {
  std::string Name;
  /// Converts from the mesh's space into the bone's, in the pose in which the mesh was made.
  Affine FromMesh;
  /// The bounds of all vertices that the bone moves, in the bone's space.
  Bounds Reach;

  static constexpr auto GetFields() {
    return std::tuple(&Bone::Name, &Bone::FromMesh, &Bone::Reach);
  }
};

}  // namespace Pellix::inline Platform
