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
  const size_t count = vertices.size();
  const Color32 tint(color_);
  for (const Vector2 offset : offsets_) {
    for (size_t i = 0; i < count; i++) {
      GraphicVertex copy = vertices[i];
      copy.Position += Vector3{offset.X, offset.Y, 0};
      copy.Tint = {tint.R, tint.G, tint.B, static_cast<uint8_t>(tint.A * copy.Tint.A / 255)};
      vertices.push_back(copy);
    }
  }
  std::rotate(vertices.begin(), vertices.begin() + static_cast<ptrdiff_t>(count), vertices.end());
}

}  // namespace Pellix::inline Platform
