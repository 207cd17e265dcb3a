/*
 * Collects quads in parallel arrays and copies them into one mesh, already in world space, when
 * that mesh goes into a draw list.
 */
#include "platform/rendering/camera_facing_mesh.h"

namespace Pellix::inline Platform {

void CameraFacingMesh::Clear() {
  vertices_.clear();
  coordinates_.clear();
  colors_.clear();
  triangles_.clear();
}

void CameraFacingMesh::Add(const Edge& left, const Edge& right) {
  const auto first = static_cast<int32_t>(vertices_.size());
  AddEdge(left);
  AddEdge(right);
  // Corners 0 and 1 are the left edge's low and high ends, 2 and 3 the right edge's. The second
  // quad starts at 4 and gets 4, 5, 7 and 4, 7, 6.
  for (const int32_t corner : {0, 1, 3, 0, 3, 2}) triangles_.push_back(first + corner);
}

void CameraFacingMesh::AddEdge(const Edge& edge) {
  vertices_.push_back(edge.Low);
  vertices_.push_back(edge.High);
  coordinates_.push_back({edge.Coordinate, 0});
  coordinates_.push_back({edge.Coordinate, 1});
  colors_.insert(colors_.end(), 2, edge.Tint);
}

void CameraFacingMesh::AddTo(DrawList& list, const Material* surface, const DrawOrder& order) {
  // Static because the draw item keeps only a pointer to it, which is read after this method
  // returns.
  static const Affine in_world;
  mesh_.SetVertices(vertices_);
  mesh_.SetTextureCoordinates(coordinates_);
  mesh_.SetColors(colors_);
  mesh_.SetTriangles(triangles_);
  list.Add({.Geometry = &mesh_, .Surface = surface, .Place = &in_world}, order);
}

}  // namespace Pellix::inline Platform
