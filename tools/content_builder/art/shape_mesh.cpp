#include "art/shape_mesh.h"

#include "platform/quaternion.h"
#include "platform/rendering/cube.h"
#include "platform/trigonometry.h"

namespace Vantor {

using Pellix::Vector3;

constexpr int kSides = 8;        // Of round shapes.
constexpr int kCurvedRings = 4;  // Of a ball, from pole to pole.

void ShapeMesh::Add(const Shape& shape) {
  const auto add_dome = [](std::vector<Ring>& rings, float radius, float height, int from, int to) {
    for (int i = from; i <= to; i++) {
      const float angle = (static_cast<float>(i) / kCurvedRings - 0.5F) * Pellix::PI;
      rings.push_back({radius * Pellix::Cos(angle), height + radius * Pellix::Sin(angle)});
    }
  };
  std::vector<Ring> rings;
  switch (shape.Kind) {
    case ShapeKind::Box:
      return AddBox(shape);
    case ShapeKind::Ball:
      add_dome(rings, 0.5F, 0, 0, kCurvedRings);
      return AddRound(shape, rings, shape.Size);
    case ShapeKind::Cylinder:
      return AddRound(
          shape, {{0, -0.5F}, {0.5F, -0.5F}, {0.5F, -0.5F}, {0.5F, 0.5F}, {0.5F, 0.5F}, {0, 0.5F}},
          shape.Size);
    case ShapeKind::Cone:
      return AddRound(shape, {{0, -0.5F}, {0.5F, -0.5F}, {0.5F, -0.5F}, {0, 0.5F}}, shape.Size);
    case ShapeKind::Capsule: {
      const float radius = shape.Size.X / 2;
      const float straight = std::max(shape.Size.Y / 2 - radius, 0.0F);
      add_dome(rings, radius, -straight, 0, kCurvedRings / 2);
      add_dome(rings, radius, straight, kCurvedRings / 2, kCurvedRings);
      return AddRound(shape, rings, Vector3::One());
    }
  }
}

void ShapeMesh::AddVertex(const Shape& shape, const Vector3& point) {
  vertices_.push_back(Pellix::Quaternion::FromEuler(shape.Angles) * point + shape.Center);
  colors_.push_back(shape.Color);
  weights_.push_back({.Bones = {shape.Bone}});
}

void ShapeMesh::AddBox(const Shape& shape) {
  const auto first = static_cast<int32_t>(vertices_.size());
  for (const Vector3& corner : Pellix::GetCubeMesh()->GetVertices()) {
    AddVertex(shape, Scale(corner, shape.Size));
  }
  for (const int32_t corner : Pellix::GetCubeMesh()->GetTriangles()) {
    triangles_.push_back(first + corner);
  }
}

void ShapeMesh::AddRound(const Shape& shape, const std::vector<Ring>& rings, const Vector3& scale) {
  const auto first = static_cast<int32_t>(vertices_.size());
  for (const Ring& ring : rings) {
    for (int side = 0; side < kSides; side++) {
      const float angle = static_cast<float>(side) * 2 * Pellix::PI / kSides;
      AddVertex(shape, Scale(Vector3{ring.Radius * Pellix::Cos(angle), ring.Height,
                                     ring.Radius * Pellix::Sin(angle)},
                             scale));
    }
  }
  for (int32_t ring = 0; ring + 1 < static_cast<int32_t>(rings.size()); ring++) {
    for (int32_t side = 0; side < kSides; side++) {
      const int32_t low = first + ring * kSides;
      const int32_t next = (side + 1) % kSides;
      for (const int32_t corner : {side, side + kSides, next + kSides, side, next + kSides, next}) {
        triangles_.push_back(low + corner);
      }
    }
  }
}

void ShapeMesh::Fill(Pellix::Mesh& mesh, std::vector<Pellix::Bone> bones) const {
  mesh.SetVertices(vertices_);
  mesh.SetColors(colors_);
  mesh.SetTriangles(triangles_);
  mesh.RecomputeNormals();
  if (!bones.empty()) mesh.SetBones(std::move(bones), weights_);
}

}  // namespace Vantor
