#pragma once

#include <vector>

#include "platform/enum_table.h"
#include "platform/rendering/mesh.h"

namespace Vantor {

/// `Cylinder`, `Cone` and `Capsule` stand upright.
PELLIX_ENUM(ShapeKind, Box, Ball, Cylinder, Cone, Capsule);

/// A simple solid, its center at the origin of its own space.
struct Shape {
  ShapeKind Kind = ShapeKind::Box;
  /// From side to side. A capsule is as deep as it is wide.
  Pellix::Vector3 Size;
  Pellix::Vector3 Center;
  Pellix::Vector3 Angles;
  Pellix::Color32 Color;
  uint8_t Bone = 0;
};

/// Puts shapes together to one mesh.
class ShapeMesh {
 public:
  void Add(const Shape& shape);
  /// With `bones`, as far as there are any.
  void Fill(Pellix::Mesh& mesh, std::vector<Pellix::Bone> bones) const;

 private:
  struct Ring {
    float Radius;
    float Height;
  };

  void AddBox(const Shape& shape);
  /// A body that is round about its upright axis, from its lowest ring to the highest. Rings that
  /// stand twice make an edge.
  void AddRound(const Shape& shape, const std::vector<Ring>& rings, const Pellix::Vector3& scale);
  void AddVertex(const Shape& shape, const Pellix::Vector3& point);

  std::vector<Pellix::Vector3> vertices_;
  std::vector<Pellix::Color32> colors_;
  std::vector<Pellix::BoneWeights> weights_;
  std::vector<int32_t> triangles_;
};

}  // namespace Vantor
