/*
 * Tints the vertices of a graphic's mesh with a row of evenly spaced colours. `ModifyMesh` turns
 * the place of each vertex within the mesh's bounds into a position, `Evaluate` finds the colour
 * there, and `BlendColor` combines it with the vertex's own tint.
 */
#include "ui/framework/engine/engine_gradient.h"

#include <algorithm>

#include "platform/blueprints/component_types.h"

namespace Pellix::inline UI::inline Elements {

void EngineGradient::Register() {
  ComponentType::Register<EngineGradient>(
      "EngineGradient",
      {SettingOf<&EngineGradient::Direction>("Direction"),
       SettingOf<&EngineGradient::BlendMode>("BlendMode"),
       SettingOf<&EngineGradient::Offset>("Offset"), SettingOf<&EngineGradient::Colors>("Colors")});
}

void EngineGradient::ModifyMesh(MeshBuilder& mesh) {
  // `Evaluate` relies on at least one colour. Fewer than three vertices don't make a triangle.
  if (mesh.Vertices.size() < 3 || Colors.empty() || !IsEnabled()) return;
  const Rect bounds = mesh.GetBounds();
  const bool is_vertical = Direction == GradientDirection::Vertical;
  const float length = is_vertical ? bounds.Height : bounds.Width;
  for (GraphicVertex& vertex : mesh.Vertices) {
    const float way = is_vertical ? vertex.Position.Y - bounds.Y : vertex.Position.X - bounds.X;
    const Color own = {vertex.Tint.R / 255.0F, vertex.Tint.G / 255.0F, vertex.Tint.B / 255.0F,
                       vertex.Tint.A / 255.0F};
    // A mesh without extent along the axis gets the first colour, which avoids a division by zero.
    vertex.Tint = Color32(BlendColor(own, Evaluate(length > 0 ? way / length - Offset : 0)));
  }
}

Color EngineGradient::Evaluate(float position) const {
  // Written as a negation so that NaN ends here too.
  if (!(position > 0)) return Colors.front();
  const float place = position * static_cast<float>(Colors.size() - 1);
  // Keeps `before + 1` within the list, and also handles a single colour.
  if (!(place < static_cast<float>(Colors.size() - 1))) return Colors.back();
  const auto before = static_cast<size_t>(place);
  // With three colours, position 0.75 gives place 1.5, an even mix of the second and the third.
  return Mix(Colors[before], Colors[before + 1], place - static_cast<float>(before));
}

Color EngineGradient::BlendColor(const Color& own, const Color& gradient) const {
  if (BlendMode == GradientBlendMode::Multiply) {
    return {own.R * gradient.R, own.G * gradient.G, own.B * gradient.B, own.A * gradient.A};
  }
  if (BlendMode == GradientBlendMode::Add) {
    return {own.R + gradient.R, own.G + gradient.G, own.B + gradient.B, own.A + gradient.A};
  }
  return gradient;
}

}  // namespace Pellix::inline UI::inline Elements
