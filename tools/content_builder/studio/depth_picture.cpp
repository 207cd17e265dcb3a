/*
 * Draws triangles into a grid of pixels that keeps the nearest triangle for each. The constructor
 * sets up the axes of the eye and does all the drawing; afterwards the picture is just read. Add
 * moves a triangle into the space of the eye, cuts off what is too near, projects the rest and
 * hands it to Fill in pieces. Depth is kept as 1 over the distance, since that changes linearly
 * across the picture.
 */
#include "studio/depth_picture.h"

#include <algorithm>
#include <cmath>

namespace Vantor {

using Pellix::Vector3;

DepthPicture::DepthPicture(std::span<const StageTriangle> triangles, const Viewpoint& view,
                           int width, int height)
    : width_(width),
      height_(height),
      scale_(static_cast<float>(height) / 2 / view.Spread),
      pixels_(static_cast<size_t>(width) * static_cast<size_t>(height)) {
  const Vector3 forward = Normalized(view.Target - view.Eye);
  const Vector3 right = Normalized(Cross(Vector3::Up(), forward));
  eye_ = {right, Cross(forward, right), forward, view.Eye};
  for (const StageTriangle& triangle : triangles) Add(triangle);
}

const DepthPicture::Pixel& DepthPicture::Get(int x, int y) const {
  // The clamps need a width and height of at least 1.
  return pixels_[std::clamp(y, 0, height_ - 1) * width_ + std::clamp(x, 0, width_ - 1)];
}

Vector3 DepthPicture::GetRay(int x, int y) const {
  // Takes the pixel's middle relative to the picture's: with a width of 4, x = 0 lies at -1.5
  // pixels. As z is 1, dividing the ray by a nearness leads from the eye to the surface.
  return eye_.TurnAndScale({(static_cast<float>(2 * x + 1 - width_)) / 2 / scale_,
                            (static_cast<float>(2 * y + 1 - height_)) / 2 / scale_, 1});
}

Vector3 DepthPicture::ToView(const Vector3& point) const {
  const Vector3 way = point - eye_.Origin;
  return {Dot(way, eye_.AxisX), Dot(way, eye_.AxisY), Dot(way, eye_.AxisZ)};
}

Vector3 DepthPicture::ToPixels(const Vector3& in_view) const {
  const float nearness = 1 / in_view.Z;
  return {in_view.X * nearness * scale_ + static_cast<float>(width_) / 2,
          in_view.Y * nearness * scale_ + static_cast<float>(height_) / 2, nearness};
}

void DepthPicture::Add(const StageTriangle& triangle) {
  // Keeps the division in ToPixels away from 0: no corner gets a nearness above about 5.
  constexpr float kNearest = 0.2F;
  // The part of the triangle in front of the eye, which has 0, 3 or 4 corners.
  std::array<Vector3, 4> corners;
  size_t count = 0;
  for (size_t i = 0; i < 3; i++) {
    const Vector3 from = ToView(triangle.Corners[i]);
    const Vector3 to = ToView(triangle.Corners[(i + 1) % 3]);
    if (from.Z >= kNearest) corners[count++] = ToPixels(from);
    if ((from.Z >= kNearest) == (to.Z >= kNearest)) continue;
    // The point where the edge crosses the limit. From a depth of 0.1 to one of 0.6, it lies (0.2
    // - 0.1) / 0.5 = 0.2 of the way along.
    corners[count++] = ToPixels(from + (to - from) * ((kNearest - from.Z) / (to.Z - from.Z)));
  }
  for (size_t i = 2; i < count; i++) Fill(corners[0], corners[i - 1], corners[i], triangle);
}

void DepthPicture::Fill(const Vector3& a, const Vector3& b, const Vector3& c,
                        const StageTriangle& triangle) {
  // In doubles, since a triangle that is cut off near the eye has corners far outside the picture.
  const auto get_area = [](const Vector3& p, const Vector3& q, double x, double y) {
    // Twice the signed area of p, q and the point. It is positive for clockwise corners: (0, 0),
    // (0, 2), (2, 0) give 4.
    return (double{q.Y} - p.Y) * (x - p.X) - (double{q.X} - p.X) * (y - p.Y);
  };
  const double whole = get_area(a, b, c.X, c.Y);
  // Written as a negation so that NaN is dropped as well. Past this line, dividing by `whole` is
  // possible.
  if (!(whole > 0)) return;  // Seen from behind.
  const auto get_range = [](float p, float q, float r, int size) {
    // Limits the values before the conversion, since a float too large for an int has no defined
    // result. The end is exclusive: corners from 2.3 to 5.6 give pixels 2 to 5.
    const auto limit = static_cast<float>(size);
    return std::pair(static_cast<int>(std::clamp(std::min({p, q, r}), 0.0F, limit)),
                     static_cast<int>(std::clamp(std::max({p, q, r}) + 1, 0.0F, limit)));
  };
  const auto [left, right] = get_range(a.X, b.X, c.X, width_);
  const auto [bottom, top] = get_range(a.Y, b.Y, c.Y, height_);
  for (int y = bottom; y < top; y++) {
    for (int x = left; x < right; x++) {
      const double of_a = get_area(b, c, x + 0.5, y + 0.5);
      const double of_b = get_area(c, a, x + 0.5, y + 0.5);
      const double of_c = get_area(a, b, x + 0.5, y + 0.5);
      if (of_a < 0 || of_b < 0 || of_c < 0) continue;
      const auto nearness = static_cast<float>((of_a * a.Z + of_b * b.Z + of_c * c.Z) / whole);
      Pixel& pixel = pixels_[y * width_ + x];
      // If two triangles are equally near, the one drawn first stays. Empty pixels have a nearness
      // of 0 and lose to anything in front of the eye.
      if (nearness > pixel.Nearness) pixel = {&triangle, nearness};
    }
  }
}

}  // namespace Vantor
