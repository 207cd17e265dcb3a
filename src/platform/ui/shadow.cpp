/*
 * Appends a shifted, recoloured copy of the vertices for each offset, then moves the originals to
 * the end, so that they are drawn over their copies.
 */
#include "platform/ui/shadow.h"

#include <algorithm>

namespace Pellix::inline Platform {

void Shadow::SetColor(const Color& color) {
  color_ = color;
  MarkChanged();
}

void Shadow::SetOffsets(const std::vector<Vector2>& offsets) {
  offsets_ = offsets;
  MarkChanged();
}

void Shadow::ModifyMesh(MeshBuilder& mesh) {
  std::vector<GraphicVertex>& vertices = mesh.Vertices;
  // Taken before the loop, so that each offset copies only the originals: 4 vertices and 2 offsets
  // give 12.
  const size_t count = vertices.size();
  const auto copies = static_cast<int32_t>(offsets_.size());
  for (const Vector2 offset : offsets_) {
    for (size_t i = 0; i < count; i++) {
      // Copied by value, since `push_back` may move the vector's memory.
      GraphicVertex copy = vertices[i];
      copy.Position += Vector3{offset.X, offset.Y, 0};
      const float opacity = static_cast<float>(copy.Tint.A) / 255;
      copy.Tint = Color32(
          Color{color_.R, color_.G, color_.B, color_.A * GetOpacityOfCopy(opacity, copies)});
      copy.Copies = copies;
      vertices.push_back(copy);
    }
  }
  // The first `count` vertices go to the end; the copies keep their order.
  std::rotate(vertices.begin(), vertices.begin() + static_cast<ptrdiff_t>(count), vertices.end());
}

}  // namespace Pellix::inline Platform
