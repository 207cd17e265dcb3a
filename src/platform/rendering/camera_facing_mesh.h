#pragma once

#include <vector>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// A mesh of flat shapes that face the camera: rebuilt for each camera, in reused memory.
class CameraFacingMesh {
 public:
  /// A line across the shape, from the texture's lower edge to its upper one.
  struct Edge {
    Vector3 Low;  // In the world.
    Vector3 High;
    Color32 Tint;
    float Coordinate;  // From 0 at the texture's left edge to 1.
  };

  void Clear();
  /// Fills the area between two edges.
  void Add(const Edge& left, const Edge& right);
  /// Adds the mesh to the draw list. The mesh must not change until the camera has drawn.
  void AddTo(DrawList& list, const Material* surface, const DrawOrder& order);

 private:
  void AddEdge(const Edge& edge);

  Mesh mesh_;
  std::vector<Vector3> vertices_;
  std::vector<Vector2> coordinates_;
  std::vector<Color32> colors_;
  std::vector<int32_t> triangles_;
};

}  // namespace Pellix::inline Platform
