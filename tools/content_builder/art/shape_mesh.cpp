/*
 * Collects the vertices and triangles of many shapes, then hands them to a mesh in Fill. Add picks
 * a method by kind: AddBox and AddRoof are put together from flat sides, while the other kinds
 * become stacks of rings for AddRound. Both ways end in AddVertex and AddTriangle, which append to
 * shared lists, so indices are offset by the vertices already there.
 */
#include "art/shape_mesh.h"

#include <algorithm>

#include "platform/math/quaternion.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

using Pellix::Vector2;
using Pellix::Vector3;

/// The number of sides of a round shape. Large shapes have more, since their corners would show.
static int GetSideCount(const Shape& shape) {
  // Add halves this number twice to find the equator of a capsule, so it must be a multiple of 4:
  // 10 becomes 8, and 3 becomes 4.
  if (shape.Sides > 0) return std::clamp(shape.Sides / 4 * 4, 4, 64);
  const float width = std::max(shape.Size.X, shape.Size.Z) * Length(shape.Place.AxisX);
  return width < 0.2F ? 8 : width < 1 ? 12 : 16;
}

void ShapeMesh::Add(const Shape& shape) {
  const int curved = GetSideCount(shape) / 2;  // Quads from pole to pole.
  const auto add_dome = [&](std::vector<Ring>& rings, float radius, float height, int from,
                            int to) {
    for (int i = from; i <= to; i++) {
      // Runs from -90 to 90 degrees: with 8 sides, `curved` is 4 and the rings lie 45 degrees
      // apart.
      const float angle = (static_cast<float>(i) / static_cast<float>(curved) - 0.5F) * Pellix::PI;
      rings.push_back({radius * Pellix::Cos(angle), height + radius * Pellix::Sin(angle)});
    }
  };
  std::vector<Ring> rings;
  switch (shape.Kind) {
    case ShapeKind::Box:
      return AddBox(shape);
    case ShapeKind::Roof:
      return AddRoof(shape);
    case ShapeKind::Ball:
      add_dome(rings, 0.5F, 0, 0, curved);
      return AddRound(shape, rings, shape.Size);
    case ShapeKind::Cylinder:
      return AddRound(
          shape, {{0, -0.5F}, {0.5F, -0.5F}, {0.5F, -0.5F}, {0.5F, 0.5F}, {0.5F, 0.5F}, {0, 0.5F}},
          shape.Size);
    case ShapeKind::Cone:
      return AddRound(shape, {{0, -0.5F}, {0.5F, -0.5F}, {0.5F, -0.5F}, {0, 0.5F}}, shape.Size);
    case ShapeKind::Capsule: {
      const float radius = shape.Size.X / 2;
      // Half the length of the straight part: a capsule 1 wide and 3 high has a radius of 0.5 and
      // 1 here. One that is lower than wide becomes a ball.
      const float straight = std::max(shape.Size.Y / 2 - radius, 0.0F);
      add_dome(rings, radius, -straight, 0, curved / 2);
      add_dome(rings, radius, straight, curved / 2, curved);
      // These rings already have their final size. Scaling them by `Size` would distort the domes.
      return AddRound(shape, rings, Vector3::One());
    }
  }
}

void ShapeMesh::AddBox(const Shape& shape) {
  for (const Vector3& forward :
       {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
    // For the top and the bottom, the usual up is parallel to `forward`, and the cross product
    // would be zero.
    const Vector3 up = forward.Y == 0 ? Vector3::Up() : Vector3::Forward();
    const Vector3 right = Cross(up, forward);
    // `forward` points into the box, as seen by someone facing the side, so the side itself lies
    // at -0.5 along it.
    const Vector3 corner = (forward + up + right) * -0.5F;
    AddSide(shape, {corner, corner + up, corner + up + right, corner + right});
  }
}

void ShapeMesh::AddRoof(const Shape& shape) {
  // Changing the sign of `h` mirrors both x and z. That is a half turn, so the corners stay
  // clockwise.
  for (const float h : {0.5F, -0.5F}) {
    AddSide(shape, {{h, -0.5F, -h}, {0, 0.5F, -h}, {0, 0.5F, h}, {h, -0.5F, h}});
    AddSide(shape, {{-h, -0.5F, -h}, {0, 0.5F, -h}, {h, -0.5F, -h}});
  }
  AddSide(shape,
          {{0.5F, -0.5F, -0.5F}, {0.5F, -0.5F, 0.5F}, {-0.5F, -0.5F, 0.5F}, {-0.5F, -0.5F, -0.5F}});
}

void ShapeMesh::AddSide(const Shape& shape, const std::vector<Vector3>& corners) {
  const auto get_way = [&](const Vector3& corner) {
    return Scale(corner - corners[0], shape.Size);
  };
  const Vector3 right = Normalized(get_way(corners.back()));
  // Removes the part along `right`, since the edge of a gable leans. With a gable 2 wide and 1
  // high, the corners get the coordinates (0, 0), (1, 1) and (2, 0).
  const Vector3 up = Normalized(get_way(corners[1]) - right * Dot(get_way(corners[1]), right));
  const auto first = static_cast<int32_t>(vertices_.size());
  for (const Vector3& corner : corners) {
    AddVertex(shape, Scale(corner, shape.Size),
              {Dot(get_way(corner), right), Dot(get_way(corner), up)});
  }
  // A fan around the first corner, which needs a convex side. Four corners give the triangles 0 1
  // 2 and 0 2 3.
  for (int32_t i = 2; i < static_cast<int32_t>(corners.size()); i++) {
    AddTriangle(shape, first, first + i - 1, first + i);
  }
}

void ShapeMesh::AddRound(const Shape& shape, const std::vector<Ring>& rings, const Vector3& scale) {
  const int32_t sides = GetSideCount(shape);
  const auto first = static_cast<int32_t>(vertices_.size());
  // Every ring gets `sides` vertices, even one of radius 0, so that a vertex is found at `first +
  // ring * sides + side`.
  for (const Ring& ring : rings) {
    for (int32_t side = 0; side < sides; side++) {
      const float angle = static_cast<float>(side) * 2 * Pellix::PI / static_cast<float>(sides);
      const Vector3 point = Scale(
          Vector3{ring.Radius * Pellix::Cos(angle), ring.Height, ring.Radius * Pellix::Sin(angle)},
          scale);
      // The texture runs half way round and back again, so that there is no seam.
      AddVertex(shape, point, {std::abs(angle - Pellix::PI) * shape.Size.X / 2, point.Y});
    }
  }
  for (size_t ring = 0; ring + 1 < rings.size(); ring++) {
    const Ring& below = rings[ring];
    const Ring& above = rings[ring + 1];
    // Doubled rings, such as the rims of a cylinder or the two equators of a capsule without a
    // straight part, have no surface between them.
    if (below.Radius == above.Radius && below.Height == above.Height) continue;
    const int32_t low = first + static_cast<int32_t>(ring) * sides;
    const int32_t high = low + sides;
    for (int32_t side = 0; side < sides; side++) {
      const int32_t next = (side + 1) % sides;
      AddTriangle(shape, low + side, high + side, high + next);
      AddTriangle(shape, low + side, high + next, low + next);
    }
  }
}

// The four lists grow together, since one index stands for an entry in each of them.
void ShapeMesh::AddVertex(const Shape& shape, const Vector3& point, Vector2 coordinate) {
  vertices_.push_back(shape.Place * point);
  coordinates_.push_back(coordinate * Length(shape.Place.AxisX));
  colors_.push_back(shape.Color);
  weights_.push_back({.Bones = {shape.Bone}});
}

void ShapeMesh::AddTriangle(const Shape& shape, int32_t a, int32_t b, int32_t c) {
  const auto sub_mesh = static_cast<size_t>(shape.SubMesh);
  // Grows the list but never shrinks it. Sub-meshes that are skipped stay empty.
  triangles_.resize(std::max(triangles_.size(), sub_mesh + 1));
  triangles_[sub_mesh].insert(triangles_[sub_mesh].end(), {a, b, c});
}

void ShapeMesh::Fill(Pellix::Mesh& mesh, std::vector<Pellix::Bone> bones) const {
  mesh.SetVertices(vertices_);
  mesh.SetTextureCoordinates(coordinates_);
  mesh.SetColors(colors_);
  for (size_t i = 0; i < triangles_.size(); i++) {
    mesh.SetTriangles(triangles_[i], static_cast<int>(i));
  }
  // Normals follow from the vertices and triangles, so both must be set before.
  mesh.RecomputeNormals();
  if (!bones.empty()) mesh.SetBones(std::move(bones), weights_);
}

}  // namespace Vantor
