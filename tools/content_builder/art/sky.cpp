/*
 * Paints a sky onto the six sides of a cubemap and finds the place on it for a direction. DrawSky
 * turns each pixel into a direction, for which Sky mixes the colour; FindOnSky goes the opposite
 * way. Both rely on `kSides` and take a side's right as the cross product of its up and forward,
 * so they must change together.
 */
#include "art/sky.h"

#include <algorithm>

#include "art/noise.h"
#include "art/paint.h"

namespace Vantor {

namespace {

using Pellix::Color;
using Pellix::Vector2;
using Pellix::Vector3;

struct Sky {
  Color Zenith;
  Color Horizon;
  Color Ground;
  Color Clouds;
  float Overcast;  // 0 to 1.

  /// `direction`: of length 1.
  Color GetColor(const Vector3& direction) const {
    // Starts with the pure horizon colour, which is also what the sky above ends with at a height
    // of 0, so no line shows.
    if (direction.Y <= 0) return Mix(Horizon, Ground, SoftStep(0.05F, 0.4F, -direction.Y));
    const float rest = 1 - direction.Y;
    // The fourth power keeps the haze low: at a height of 0.5, only 0.0625 of the horizon's colour
    // is left.
    const Color clear = Mix(Zenith, Horizon, rest * rest * rest * rest);
    // Clouds lie on a flat ceiling, and are lost in the haze far away.
    const Vector2 ceiling = Vector2{direction.X, direction.Z} * (1.6F / (direction.Y + 0.22F));
    // Clouds start at noise above 0.8 for an overcast of 0, and above 0.2 for 1.
    const float edge = 0.8F - 0.6F * Overcast;
    const float thickness = SoftStep(edge, edge + 0.2F, GetNoise(ceiling, 256, 3));
    return Mix(clear, Clouds, thickness * SoftStep(0.01F, 0.12F, direction.Y));
  }
};

struct Side {
  Vector3 Forward;
  Vector3 Up;
};

/// The sides of a cubemap, in the order of `Cubemap`.
constexpr Side kSides[] = {{{1, 0, 0}, {0, 1, 0}},  {{-1, 0, 0}, {0, 1, 0}},
                           {{0, 1, 0}, {0, 0, -1}}, {{0, -1, 0}, {0, 0, 1}},
                           {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}}};

}  // namespace

Pellix::Picture DrawSky(const ArtRow& row) {
  const int size = std::clamp(row.Get<int32_t>("Pixels", 128), 1, 512);
  const Sky sky = {.Zenith = row.Get<Color>("Zenith"),
                   .Horizon = row.Get<Color>("Horizon"),
                   .Ground = row.Get<Color>("Ground"),
                   .Clouds = row.Get<Color>("Clouds"),
                   .Overcast = row.Get<float>("Overcast")};
  return Paint(size, size * 6, [&](Vector2 point) {
    const float height = point.Y * 6;
    // The whole part picks the side and the fraction the height on it: 0.25 * 6 = 1.5 is the
    // middle of side 1. Pixel centers stay below 1, so the index is at most 5.
    const Side& side = kSides[static_cast<size_t>(height)];
    return sky.GetColor(Normalized(side.Forward + Cross(side.Up, side.Forward) * (point.X * 2 - 1) +
                                   side.Up * ((height - std::floor(height)) * 2 - 1)));
  });
}

std::pair<int, Vector2> FindOnSky(const Vector3& direction) {
  const Side* side = std::ranges::max_element(
      kSides, {}, [&](const Side& one) { return Dot(one.Forward, direction); });
  // Stretches the direction until it meets the side's plane, so its length does not matter, but it
  // must not be zero. (2, 0, 1) meets side 0 at (1, 0, 0.5), which is the point (0.25, 0.5).
  const Vector3 on_side = direction / Dot(side->Forward, direction);
  return {
      static_cast<int>(side - kSides),
      {Dot(on_side, Cross(side->Up, side->Forward)) / 2 + 0.5F, Dot(on_side, side->Up) / 2 + 0.5F}};
}

}  // namespace Vantor
