#pragma once

#include "platform/math/vector.h"

namespace Pellix::inline Platform {

/// `X` and `Y` are the lower left corner, which belongs to the rectangle; its right and top edges
/// don't.
struct Rect {
  float X = 0, Y = 0, Width = 0, Height = 0;

  constexpr float GetRight() const { return X + Width; }
  constexpr float GetTop() const { return Y + Height; }
  constexpr bool Contains(Vector2 point) const {
    return point.X >= X && point.X < X + Width && point.Y >= Y && point.Y < Y + Height;
  }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
  /// The point at this share of width and height: (0, 0) is the lower left corner, (1, 1) the upper
  /// right one.
  constexpr Vector2 GetPoint(Vector2 share) const {
    return {X + Width * share.X, Y + Height * share.Y};
  }
  /// Larger by `margin` on each side.
  constexpr Rect Widened(float margin) const {
    return {X - margin, Y - margin, Width + 2 * margin, Height + 2 * margin};
  }
};

}  // namespace Pellix::inline Platform
