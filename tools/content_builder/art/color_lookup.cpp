/*
 * Produces a colour table as one tall picture of stacked slices, either computed from the grading
 * settings of a row or converted from a picture with the slices side by side. In both results, red
 * grows along a line, green from line to line within a slice, and blue from slice to slice.
 */
#include "art/color_lookup.h"

#include <cmath>

#include "art/paint.h"
#include "camera_input/rendering/color_correction_engine_behavior.h"
#include "platform/rendering/texture.h"

namespace Vantor {

Pellix::Picture DrawColorLookup(const ArtRow& row) {
  using Pellix::Color;
  constexpr int kSize = 16;
  const float contrast = row.Get<float>("Contrast", 1);
  const float saturation = row.Get<float>("Saturation", 1);
  const auto shadows = row.Get<Color>("Shadows", {1, 1, 1});
  const auto highlights = row.Get<Color>("Highlights", {1, 1, 1});

  return Paint(kSize, kSize * kSize, [&](Pellix::Vector2 point) {
    const float line = std::floor(point.Y * kSize * kSize);
    const Color plain = {std::floor(point.X * kSize) / (kSize - 1),
                         std::fmod(line, float{kSize}) / (kSize - 1),
                         std::floor(line / kSize) / (kSize - 1)};
    const float light = 0.3F * plain.R + 0.59F * plain.G + 0.11F * plain.B;
    const Color graded =
        Mix({0.5F, 0.5F, 0.5F}, Mix({light, light, light}, plain, saturation), contrast);
    // The tint depends on the brightness before grading, so contrast does not shift the border
    // between shadows and highlights.
    const Color tint = Mix(shadows, highlights, light);
    return Color{graded.R * tint.R, graded.G * tint.G, graded.B * tint.B};
  });
}

Pellix::Picture ReadColorLookup(const std::string& name, const Pellix::Picture& picture) {
  Pellix::Texture2D slices(name, picture.Width, picture.Height);
  slices.SetPixels(picture.Pixels);
  const auto cube = Pellix::ColorCorrectionEngineBehavior::CreateLUT(&slices);
  const int size = cube->GetWidth();
  Pellix::Picture stack = {size, size * size, {}};
  for (int line = 0; line < size * size; line++) {
    for (int red = 0; red < size; red++) {
      stack.Pixels.push_back(cube->GetPixel(red, line % size, line / size));
    }
  }
  Pellix::Destroy(cube);
  return stack;
}

}  // namespace Vantor
