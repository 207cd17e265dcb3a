/*
 * Computes a square picture of the light in an area, where each pixel adds the pools of nearby
 * lamps to the even light. GetLightmapCoordinate is the inverse of the mapping from pixels to
 * places, so a change to one needs the same change to the other.
 */
#include "art/lightmap.h"

#include <algorithm>
#include <vector>

#include "art/paint.h"

namespace Vantor {

Pellix::Picture DrawLightmap(const ArtRow& row) {
  using Pellix::Color;
  const auto area = row.Get<Pellix::Vector4>("Area", {0, 0, 1, 1});
  const auto light = row.Get<Color>("Light", {1, 1, 1});
  const auto glow = row.Get<Color>("Glow", {1, 1, 1});
  // The distance is divided by this, so it must stay above 0.
  const float reach = std::max(row.Get<float>("Reach", 6), 0.01F);
  const auto lamps = row.Get<std::vector<Pellix::Vector2>>("Lamps");
  const int size = std::clamp(row.Get<int32_t>("Pixels", 64), 1, 1024);

  return Paint(size, size, [&](Pellix::Vector2 point) {
    const Pellix::Vector2 place = {area.X + point.X * area.Z, area.Y + point.Y * area.W};
    float share = 0;
    for (const Pellix::Vector2& lamp : lamps) {
      // With a reach of 6, a lamp at a distance of 3 gives 0.5 here and adds 0.25; from 6 on it
      // adds nothing.
      const float near = std::max(1 - Length(place - lamp) / reach, 0.0F);
      share += near * near;
    }
    // Surfaces double this value, so that light can be brighter than white.
    return Color{(light.R + glow.R * share) / 2, (light.G + glow.G * share) / 2,
                 (light.B + glow.B * share) / 2};
  });
}

Pellix::Vector2 GetLightmapCoordinate(const Pellix::Vector4& area, const Pellix::Vector3& point) {
  return {(point.X - area.X) / area.Z, (point.Z - area.Y) / area.W};
}

}  // namespace Vantor
