#pragma once

#include <vector>

#include "platform/rendering/mesh.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// `Cylinder`, `Cone` and `Capsule` stand upright; the ridge of a `Roof` runs along z.
PELLIX_ENUM(ShapeKind, Box, Roof, Ball, Cylinder, Cone, Capsule);

/// A simple solid, centered on the origin of its own space.
struct Shape {
  ShapeKind Kind = ShapeKind::Box;
  /// Width, height and depth. A capsule is as deep as it is wide.
  Pellix::Vector3 Size;
  Pellix::Affine Place;
  Pellix::Color32 Color;
  uint8_t Bone = 0;
  int SubMesh = 0;
  /// The number of sides of a round shape, a multiple of 4 up to 64; 0 to choose it by size.
  int Sides = 0;
};

/// Merges shapes into one mesh. Texture coordinates are lengths, so that a pattern is as fine on
/// large shapes as on small ones.
class ShapeMesh {
 public:
  void Add(const Shape& shape);
  /// `bones`: empty for a mesh without bones.
  void Fill(Pellix::Mesh& mesh, std::vector<Pellix::Bone> bones) const;

 private:
  struct Ring {
    float Radius;
    float Height;
  };

  void AddBox(const Shape& shape);
  void AddRoof(const Shape& shape);
  /// Adds a flat side. `corners`: clockwise from the lower left, before scaling to `Shape::Size`.
  void AddSide(const Shape& shape, const std::vector<Pellix::Vector3>& corners);
  /// Adds a body that is round about its upright axis. `rings`: from the lowest to the highest. A
  /// ring that is listed twice makes a hard edge.
  void AddRound(const Shape& shape, const std::vector<Ring>& rings, const Pellix::Vector3& scale);
  void AddVertex(const Shape& shape, const Pellix::Vector3& point, Pellix::Vector2 coordinate);
  void AddTriangle(const Shape& shape, int32_t a, int32_t b, int32_t c);

  std::vector<Pellix::Vector3> vertices_;
  std::vector<Pellix::Vector2> coordinates_;
  std::vector<Pellix::Color32> colors_;
  std::vector<Pellix::BoneWeights> weights_;
  std::vector<std::vector<int32_t>> triangles_;  // By sub-mesh.
};

}  // namespace Vantor
