#include "art/sprite_painter.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "art/paint.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

using Pellix::Color;
using Pellix::Vector2;

namespace {

constexpr float kFar = std::numeric_limits<float>::max();

// Distances from a point to the edge of a shape around the origin; negative inside.

float GetBoxDistance(Vector2 point, Vector2 half, float rounding) {
  const float radius = std::min({rounding, half.X, half.Y});
  const Vector2 beyond = {std::abs(point.X) - half.X + radius, std::abs(point.Y) - half.Y + radius};
  return Length(Vector2{std::max(beyond.X, 0.0F), std::max(beyond.Y, 0.0F)}) +
         std::min(std::max(beyond.X, beyond.Y), 0.0F) - radius;
}

/// Exact for circles; for ellipses only at the edge.
float GetDiscDistance(Vector2 point, Vector2 half) {
  const Vector2 share = {point.X / half.X, point.Y / half.Y};
  const float slope = Length(Vector2{share.X / half.X, share.Y / half.Y});
  return slope > 0 ? Length(share) * (Length(share) - 1) / slope : -std::min(half.X, half.Y);
}

/// `is_closed`: whether the path is a polygon, which has an inside.
float GetPathDistance(Vector2 point, std::span<const Vector2> corners, bool is_closed) {
  float nearest = kFar;
  bool is_inside = false;
  for (size_t i = 0; i + (is_closed ? 0 : 1) < corners.size(); i++) {
    const Vector2 from = corners[i] - point;
    const Vector2 to = corners[(i + 1) % corners.size()] - point;
    const Vector2 edge = to - from;
    const float along = std::clamp(-Dot(from, edge) / std::max(Dot(edge, edge), 1e-6F), 0.0F, 1.0F);
    nearest = std::min(nearest, Length(from + edge * along));
    // If the point is inside, an odd number of edges lies to its right.
    if ((from.Y > 0) != (to.Y > 0) && from.X - edge.X * from.Y / edge.Y > 0) is_inside = !is_inside;
  }
  return is_inside && is_closed ? -nearest : nearest;
}

/// Turns counterclockwise.
Vector2 Turn(Vector2 point, float degrees) {
  if (degrees == 0) return point;
  const float sine = Pellix::Sin(degrees * Pellix::RADIANS_PER_DEGREE);
  const float cosine = Pellix::Cos(degrees * Pellix::RADIANS_PER_DEGREE);
  return {point.X * cosine - point.Y * sine, point.X * sine + point.Y * cosine};
}

float GetArcDistance(Vector2 point, float radius, Vector2 degrees) {
  // Turns the middle of the arc to the top, and folds its left half onto the right one.
  const Vector2 turned = Turn(point, (degrees.X + degrees.Y) / 2);
  const Vector2 folded = {std::abs(turned.X), turned.Y};
  const Vector2 end = Turn({0, radius}, (degrees.X - degrees.Y) / 2);
  const bool is_beyond = end.Y * folded.X > end.X * folded.Y;
  return is_beyond ? Length(folded - end) : std::abs(Length(folded) - radius);
}

float GetFilledDistance(const Stroke& stroke, Vector2 point, float density) {
  switch (stroke.Shape) {
    case StrokeShape::Box:
      return GetBoxDistance(point, stroke.Size * 0.5F, stroke.Rounding);
    case StrokeShape::Disc:
      return GetDiscDistance(point, stroke.Size * 0.5F);
    case StrokeShape::Polygon:
    case StrokeShape::Line:
      return GetPathDistance(point, stroke.Points, stroke.Shape == StrokeShape::Polygon) -
             stroke.Rounding;
    case StrokeShape::Arc:
      return stroke.Points.empty()
                 ? kFar
                 : GetArcDistance(point, stroke.Size.X / 2, stroke.Points[0]) - stroke.Rounding;
    case StrokeShape::Text:
      return (0.5F - stroke.Text->GetInk(point * density)) / density;
  }
  return kFar;
}

float GetDistance(const Stroke& stroke, Vector2 point, float density) {
  float distance = kFar;
  for (int i = 0; i < stroke.Count; i++) {
    const Vector2 offset =
        Turn(point, 360 * static_cast<float>(i) / static_cast<float>(stroke.Count)) - stroke.Center;
    distance = std::min(distance, GetFilledDistance(stroke, Turn(offset, stroke.Angle), density));
  }
  return stroke.Outline > 0 ? std::max(distance, -distance - stroke.Outline) : distance;
}

/// If the result is transparent, it keeps the colour of `lower`.
Color Cover(const Color& lower, const Color& upper) {
  const float opacity = upper.A + lower.A * (1 - upper.A);
  Color covered = opacity > 0 ? Mix(lower, upper, upper.A / opacity) : lower;
  covered.A = opacity;
  return covered;
}

/// `height`: 0 at the bottom of the sprite, 1 at its top.
Color PaintPixel(Vector2 point, float height, float density, std::span<const Stroke> strokes) {
  Color pixel = {1, 1, 1, 0};
  float nearest = kFar;
  for (const Stroke& stroke : strokes) {
    const float distance = GetDistance(stroke, point, density);
    const float share =
        std::clamp(0.5F - distance / std::max(stroke.Softness, 1 / density), 0.0F, 1.0F);
    Color paint = Mix(stroke.LowerColor, stroke.Color, height);
    // The beginning of a linear fade would be visible.
    paint.A *= stroke.Softness > 1 ? share * share * (3 - 2 * share) : share;
    if (stroke.Erases) {
      pixel.A *= 1 - paint.A;
    } else if (pixel.A + paint.A > 0) {
      pixel = Cover(pixel, paint);
    } else if (distance < nearest) {
      // Scaling mixes transparent pixels with others, so a wrong colour would leave a fringe.
      nearest = distance;
      pixel = paint;
    }
  }
  return pixel;
}

}  // namespace

Pellix::Picture PaintSprite(int width, int height, float density, std::span<const Stroke> strokes) {
  const Vector2 size =
      Vector2{static_cast<float>(width), static_cast<float>(height)} * (1 / density);
  return Paint(width, height, [&](Vector2 point) {
    return PaintPixel({(point.X - 0.5F) * size.X, (point.Y - 0.5F) * size.Y}, point.Y, density,
                      strokes);
  });
}

void PaintOver(const Pellix::Picture& upper, Pellix::Picture& lower) {
  const auto to_color = [](const Pellix::Color32& pixel) {
    const auto share = [](uint8_t part) { return static_cast<float>(part) / 255; };
    return Color{share(pixel.R), share(pixel.G), share(pixel.B), share(pixel.A)};
  };
  for (size_t i = 0; i < lower.Pixels.size(); i++) {
    const Pellix::Color32& over = upper.Pixels[i];
    Pellix::Color32& pixel = lower.Pixels[i];
    // Of two transparent pixels, the darker one wins: a dark fringe is not seen.
    if (pixel.A == 0 && (over.A > 0 || over.G < pixel.G)) {
      pixel = over;
    } else if (over.A > 0) {
      pixel = Pellix::Color32(Cover(to_color(pixel), to_color(over)));
    }
  }
}

}  // namespace Vantor
