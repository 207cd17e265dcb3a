#pragma once

#include <vector>

#include "platform/rect.h"
#include "platform/rendering/color32.h"

namespace Pellix::inline Platform {

struct GraphicVertex {
  Vector3 Position;
  /// (0, 0) is the lower left corner of the texture.
  Vector2 Coordinate;
  Color32 Tint;
};

/// What a graphic consists of: rectangles, each of four vertices.
struct MeshBuilder {
  std::vector<GraphicVertex> Vertices;

  void Add(const Rect& place, const Rect& part_of_texture, const Color32& tint) {
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
      const Vector2 point = place.GetPoint(corner);
      Vertices.push_back({{point.X, point.Y, 0}, part_of_texture.GetPoint(corner), tint});
    }
  }
};

}  // namespace Pellix::inline Platform
