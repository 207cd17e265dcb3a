#pragma once

#include <span>
#include <vector>

#include "art/lettering.h"
#include "platform/rendering/picture.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(StrokeShape, Box, Disc, Polygon, Text);

/// A flat shape in a sprite. Lengths are pixels.
struct Stroke {
  StrokeShape Shape = StrokeShape::Box;
  /// Of a box or disc.
  Pellix::Vector2 Size;
  /// Of a polygon, around its centre. Two make a line, which `Rounding` gives its width.
  std::vector<Pellix::Vector2> Points;
  Lettering Text;
  /// From the middle of the sprite; y points up.
  Pellix::Vector2 Center;
  /// Degrees, clockwise.
  float Angle = 0;
  /// The radius of the corners. A polygon grows by it.
  float Rounding = 0;
  /// Above 0, only a rim of this width is painted.
  float Outline = 0;
  /// The width over which the edge fades.
  float Softness = 1;
  /// At the top and at the bottom of the sprite.
  Pellix::Color Color;
  Pellix::Color LowerColor;
};

/// Later strokes cover earlier ones.
Pellix::Picture PaintSprite(int width, int height, std::span<const Stroke> strokes);

}  // namespace Vantor
