/*
 * Draws a small white picture, a disc or a tilted square, whose opacity fades out towards the
 * edge.
 */
#include "art/soft_texture.h"

#include <algorithm>
#include <cmath>

#include "platform/math/vector.h"

namespace Vantor {

static float GetDistance(Pellix::Vector2 place, bool is_square) {
  if (!is_square) return Length(place);
  // A direction of nearly length 1, about 20 degrees from the x axis, that tilts the square.
  const Pellix::Vector2 side = {0.94F, 0.34F};
  const float along = std::abs(place.X * side.X + place.Y * side.Y);
  const float across = std::abs(place.Y * side.X - place.X * side.Y);
  // Shrinks the square so that its corners fit into the picture.
  return std::max(along, across) * 1.3F;
}

Pellix::Picture DrawParticle(float softness, bool is_square) {
  constexpr int kSize = 32;
  Pellix::Picture picture = {kSize, kSize, {}};
  for (int y = 0; y < kSize; y++) {
    for (int x = 0; x < kSize; x++) {
      // Puts the outermost pixels exactly at -1 and 1.
      const Pellix::Vector2 place = {static_cast<float>(x) * 2 / (kSize - 1) - 1,
                                     static_cast<float>(y) * 2 / (kSize - 1) - 1};
      // Opaque up to a distance of 1 - softness and clear from 1 on: with a softness of 0.5, a
      // distance of 0.75 gives 0.5. The minimum prevents a division by zero.
      const float opacity = (1 - GetDistance(place, is_square)) / std::max(softness, 0.01F);
      picture.Pixels.emplace_back(Pellix::Color{1, 1, 1, std::clamp(opacity, 0.0F, 1.0F)});
    }
  }
  return picture;
}

}  // namespace Vantor
