#include "art/soft_texture.h"

#include <algorithm>

#include "platform/math/vector.h"

namespace Vantor {

Pellix::Picture DrawSoftDisc(float softness) {
  constexpr int kSize = 32;
  Pellix::Picture picture = {kSize, kSize, {}};
  for (int y = 0; y < kSize; y++) {
    for (int x = 0; x < kSize; x++) {
      const Pellix::Vector2 place = {static_cast<float>(x) * 2 / (kSize - 1) - 1,
                                     static_cast<float>(y) * 2 / (kSize - 1) - 1};
      const float opacity = (1 - Length(place)) / std::max(softness, 0.01F);
      picture.Pixels.emplace_back(Pellix::Color{1, 1, 1, std::clamp(opacity, 0.0F, 1.0F)});
    }
  }
  return picture;
}

}  // namespace Vantor
