#pragma once

#include <span>
#include <vector>

#include "art/lettering.h"
#include "platform/rendering/picture.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(StrokeShape, Box, Disc, Polygon, Line, Arc, Text);

/// A flat shape in a sprite. Lengths are in units, not pixels.
struct Stroke {
  StrokeShape Shape = StrokeShape::Box;
  /// The size of a box, disc or arc.
  Pellix::Vector2 Size;
  /// The corners of a polygon or line, relative to `Center`. An arc has one entry: its first and
  /// last angle, in degrees clockwise from the top. Lines and arcs are twice as wide as `Rounding`.
  std::vector<Pellix::Vector2> Points;
  /// What a stroke of the shape `Text` shows. Must outlive the stroke.
  const Lettering* Text = nullptr;
  /// The distance from the middle of the sprite; y points up.
  Pellix::Vector2 Center;
  /// Degrees, clockwise.
  float Angle = 0;
  /// The number of copies around the middle of the sprite.
  int Count = 1;
  /// The radius of the corners. A polygon grows by it.
  float Rounding = 0;
  /// If this is above 0, only a rim of this width is painted.
  float Outline = 0;
  /// The width over which the edge fades; at least a pixel.
  float Softness = 0;
  /// The colours at the top and at the bottom of the sprite.
  Pellix::Color Color;
  Pellix::Color LowerColor;
  /// Erases earlier strokes instead of painting over them.
  bool Erases = false;
};

/// Later strokes cover earlier ones. `density`: pixels for each unit.
Pellix::Picture PaintSprite(int width, int height, float density, std::span<const Stroke> strokes);

/// Paints `upper` over `lower`. Both must have the same size.
void PaintOver(const Pellix::Picture& upper, Pellix::Picture& lower);

}  // namespace Vantor
