#pragma once

#include <vector>

#include "platform/ui/mesh_effect.h"

namespace Pellix::inline Platform {

/// Draws copies of the graphic behind it, in one colour: a shadow or, all around it, an outline.
class Shadow final : public CopyableComponent<Shadow, MeshEffect> {
 public:
  void SetColor(const Color& color);
  /// Each copy's offset, in units.
  void SetOffsets(const std::vector<Vector2>& offsets);

  void ModifyMesh(MeshBuilder& mesh) override;

 private:
  Color color_ = {0, 0, 0, 0.6F};
  std::vector<Vector2> offsets_ = {{0, -2}};
};

}  // namespace Pellix::inline Platform
