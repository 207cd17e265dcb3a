#pragma once

#include <vector>

#include "platform/text/enum_table.h"
#include "platform/ui/mesh_effect.h"

namespace Pellix::inline UI::inline Elements {

PELLIX_ENUM(GradientDirection, Vertical, Horizontal);
/// How the gradient's colour is combined with the graphic's.
PELLIX_ENUM(GradientBlendMode, Multiply, Add, Override);

/// Colours the graphic on its object from bottom to top, or from left to right. Only vertices are
/// coloured, so a plain image only blends the colours at its two ends.
class EngineGradient final : public CopyableComponent<EngineGradient, MeshEffect> {
 public:
  /// Makes the component available to blueprints.
  static void Register();

  GradientDirection Direction = GradientDirection::Vertical;
  GradientBlendMode BlendMode = GradientBlendMode::Multiply;
  /// Shifts the colours along the gradient, whose length is 1.
  float Offset = 0;
  /// Evenly spaced.
  std::vector<Color> Colors = {{0, 0, 0, 1}, {1, 1, 1, 1}};

  void ModifyMesh(MeshBuilder& mesh) override;

 private:
  Color Evaluate(float position) const;
  Color BlendColor(const Color& own, const Color& gradient) const;
};

}  // namespace Pellix::inline UI::inline Elements
