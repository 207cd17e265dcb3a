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

/// Exact for circles, and near the edge of others.
float GetDiscDistance(Vector2 point, Vector2 half) {
  const Vector2 share = {point.X / half.X, point.Y / half.Y};
  const float slope = Length(Vector2{share.X / half.X, share.Y / half.Y});
  return slope > 0 ? Length(share) * (Length(share) - 1) / slope : -std::min(half.X, half.Y);
}

float GetPolygonDistance(Vector2 point, std::span<const Vector2> corners) {
  float nearest = kFar;
  bool is_inside = false;
  for (size_t i = 0; i < corners.size(); i++) {
    const Vector2 from = corners[i] - point;
    const Vector2 to = corners[(i + 1) % corners.size()] - point;
    const Vector2 edge = to - from;
    const float along = std::clamp(-Dot(from, edge) / std::max(Dot(edge, edge), 1e-6F), 0.0F, 1.0F);
    nearest = std::min(nearest, Length(from + edge * along));
    // Inside, an odd number of edges lies to the right.
    if ((from.Y > 0) != (to.Y > 0) && from.X - edge.X * from.Y / edge.Y > 0) is_inside = !is_inside;
  }
  return is_inside ? -nearest : nearest;
}

float GetFilledDistance(const Stroke& stroke, Vector2 point) {
  switch (stroke.Shape) {
    case StrokeShape::Box:
      return GetBoxDistance(point, stroke.Size * 0.5F, stroke.Rounding);
    case StrokeShape::Disc:
      return GetDiscDistance(point, stroke.Size * 0.5F);
    case StrokeShape::Polygon:
      return GetPolygonDistance(point, stroke.Points) - stroke.Rounding;
    case StrokeShape::Text:
      return 0.5F - stroke.Text.GetInk(point);
  }
  return kFar;
}

float GetDistance(const Stroke& stroke, Vector2 point) {
  const Vector2 offset = point - stroke.Center;
  const float sine = Pellix::Sin(stroke.Angle * Pellix::RADIANS_PER_DEGREE);
  const float cosine = Pellix::Cos(stroke.Angle * Pellix::RADIANS_PER_DEGREE);
  const float distance = GetFilledDistance(
      stroke, {offset.X * cosine - offset.Y * sine, offset.X * sine + offset.Y * cosine});
  return stroke.Outline > 0 ? std::max(distance, -distance - stroke.Outline) : distance;
}

/// `height`: 0 at the bottom of the sprite, 1 at its top.
Color PaintPixel(Vector2 point, float height, std::span<const Stroke> strokes) {
  Color pixel = {1, 1, 1, 0};
  float nearest = kFar;
  for (const Stroke& stroke : strokes) {
    const float distance = GetDistance(stroke, point);
    const Color paint = Mix(stroke.LowerColor, stroke.Color, height);
    const float cover = paint.A * std::clamp(0.5F - distance / stroke.Softness, 0.0F, 1.0F);
    const float opacity = cover + pixel.A * (1 - cover);
    if (opacity > 0) {
      pixel = Mix(pixel, paint, cover / opacity);
    } else if (distance < nearest) {
      // Clear pixels mix with their neighbours when the sprite is scaled, and would leave a fringe.
      nearest = distance;
      pixel = paint;
    }
    pixel.A = opacity;
  }
  return pixel;
}

}  // namespace

Pellix::Picture PaintSprite(int width, int height, std::span<const Stroke> strokes) {
  const Vector2 size = {static_cast<float>(width), static_cast<float>(height)};
  return Paint(width, height, [&](Vector2 point) {
    return PaintPixel({(point.X - 0.5F) * size.X, (point.Y - 0.5F) * size.Y}, point.Y, strokes);
  });
}

}  // namespace Vantor
