#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

#include "platform/math/rect.h"
#include "platform/rendering/color32.h"

namespace Pellix::inline Platform {

struct GraphicVertex {
  Vector3 Position;
  /// (0, 0) is the lower left corner of the texture.
  Vector2 Coordinate;
  Color32 Tint;
  /// How many copies of the graphic overlap here, as in an outline. They fade like a single one.
  int32_t Copies = 1;
};

/// The opacity that lets `copies` overlapping shapes look like a single one of `opacity`.
inline float GetOpacityOfCopy(float opacity, int32_t copies) {
  return copies <= 1 ? opacity
                     : 1 - std::pow(1 - std::min(opacity, 1.0F), 1 / static_cast<float>(copies));
}

/// A graphic's mesh: quads of four vertices each.
struct MeshBuilder {
  /// A quad's corners, as points of a rectangle from (0, 0) to (1, 1).
  using Corners = std::array<Vector2, 4>;
  static constexpr Corners WHOLE = {{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};

  std::vector<GraphicVertex> Vertices;

  void Add(const Rect& place, const Rect& part_of_texture, const Color32& tint,
           const Corners& corners = WHOLE) {
    for (const Vector2 corner : corners) {
      const Vector2 point = place.GetPoint(corner);
      Vertices.push_back({{point.X, point.Y, 0}, part_of_texture.GetPoint(corner), tint});
    }
  }

  /// The smallest rectangle that holds all vertices.
  Rect GetBounds() const {
    if (Vertices.empty()) return {};
    Vector2 low = {Vertices[0].Position.X, Vertices[0].Position.Y};
    Vector2 high = low;
    for (const GraphicVertex& vertex : Vertices) {
      low = {std::min(low.X, vertex.Position.X), std::min(low.Y, vertex.Position.Y)};
      high = {std::max(high.X, vertex.Position.X), std::max(high.Y, vertex.Position.Y)};
    }
    return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
  }
};

}  // namespace Pellix::inline Platform
