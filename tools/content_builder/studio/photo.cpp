/*
 * Renders a stage on the processor. Exposure first draws two depth pictures of the same triangles,
 * one from the eye and one from the sun. GetPixel then averages several samples, for which See
 * decides between outline, sky and surface. For a surface, Shade combines its colour with ambient
 * light, sunlight, highlights and reflections, and See adds the fog. The depth pictures don't
 * change after the constructor, so the order in which pixels are taken makes no difference.
 */
#include "studio/photo.h"

#include <algorithm>
#include <cmath>

#include "art/sky.h"
#include "platform/animation/pose.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/texture.h"

namespace Vantor {

using Pellix::Vector2;
using Pellix::Vector3;

namespace {

constexpr Vector3 kOutlineColor = {0.05F, 0.08F, 0.12F};

// Rounds towards negative infinity: -0.5 becomes -1, where a plain cast would give 0.
int RoundDown(float value) { return static_cast<int>(std::floor(value)); }
float ToShare(float value) { return std::clamp(value, 0.0F, 1.0F); }

/// The texture's colour at `point`. The texture reaches from (0, 0) to (1, 1).
Vector3 LookUp(const Pellix::PixelTexture& texture, Vector2 point, int layer, bool repeats) {
  const int width = texture.GetWidth();
  const int height = texture.GetHeight();
  // Texels have their middles at halves: with a width of 4, X = 0.5 gives 1.5, halfway between
  // texels 1 and 2.
  const Vector2 at = {point.X * static_cast<float>(width) - 0.5F,
                      point.Y * static_cast<float>(height) - 0.5F};
  const auto get = [&](int right, int up) {
    const auto wrap = [&](int index, int size) {
      // The remainder of a negative index is negative, hence the second step: -1 of 4 becomes 3.
      // Without repetition, the texels at the edge go on.
      return repeats ? (index % size + size) % size : std::clamp(index, 0, size - 1);
    };
    return ToLight(texture.GetPixel(wrap(RoundDown(at.X) + right, width),
                                    wrap(RoundDown(at.Y) + up, height), layer));
  };
  const Vector2 rest = {at.X - std::floor(at.X), at.Y - std::floor(at.Y)};
  return Mix(Mix(get(0, 0), get(1, 0), rest.X), Mix(get(0, 1), get(1, 1), rest.X), rest.Y);
}

/// The scene at several times the resolution of the photo.
class Exposure {
 public:
  // The order of the members matters: both depth pictures point into `triangles_`, and their sizes
  // need `shot_` and `fineness_`. A photo of 600 by 500 still gets 9 samples a pixel, a larger one
  // gets 4.
  Exposure(const Stage& stage, const Shot& shot)
      : shot_(shot),
        fineness_(shot.Width * shot.Height > 300'000 ? 2 : 3),
        triangles_(stage.GetTriangles()),
        seen_(triangles_, shot.View, shot.Width * fineness_, shot.Height * fineness_),
        sunlit_(triangles_, GetSunView(), GetShadowPixels(), GetShadowPixels()) {
    for (size_t i = 0; i < around_.size(); i++) {
      const float angle =
          static_cast<float>(i) * 2 * Pellix::PI / static_cast<float>(around_.size());
      around_[i] = {Pellix::Cos(angle), Pellix::Sin(angle)};
    }
  }

  Pellix::Color GetPixel(int x, int y) const {
    Vector3 sum;
    int count = 0;
    for (int i = 0; i < fineness_ * fineness_; i++) {
      const std::optional<Vector3> color =
          See(x * fineness_ + i % fineness_, y * fineness_ + i / fineness_);
      if (!color) continue;
      // Limits each sample before adding it, so that one very bright highlight can't outweigh its
      // neighbours and leave a jagged edge.
      sum += Vector3{ToShare(color->X), ToShare(color->Y), ToShare(color->Z)};
      count++;
    }
    // Divides by the samples that show something, so the empty background doesn't darken edges.
    // Their share becomes the opacity: 6 of 9 give 0.67.
    const Vector3 mean = count > 0 ? sum / static_cast<float>(count) : kOutlineColor;
    return {mean.X, mean.Y, mean.Z,
            static_cast<float>(count) / static_cast<float>(fineness_ * fineness_)};
  }

 private:
  /// The distance of the sun, as a multiple of `Shot::Reach`.
  static constexpr float SUN_DISTANCE = 20;

  Viewpoint GetSunView() const {
    // At 20 times the reach, a spread of 1/20 shows just the reach to each side of the target. The
    // great distance makes the rays almost parallel, like those of the sun. `ToSun` must have a
    // length of 1 for this.
    return {shot_.View.Target + shot_.ToSun * shot_.Reach * SUN_DISTANCE, shot_.View.Target,
            1 / SUN_DISTANCE};
  }
  // A width of 400 gives 1200 pixels; widths below 171 or above 1024 meet the limits.
  int GetShadowPixels() const { return std::clamp(shot_.Width * 3, 512, 3072); }

  std::optional<Vector3> See(int x, int y) const {
    if (IsOutline(x, y)) return kOutlineColor;
    const Vector3 ray = seen_.GetRay(x, y);
    const DepthPicture::Pixel& pixel = seen_.Get(x, y);
    if (!pixel.Triangle) return shot_.Sky ? std::optional(GetSky(ray)) : std::nullopt;
    const Vector3 way = ray / pixel.Nearness;
    const Vector3 color = Shade(*pixel.Triangle, shot_.View.Eye + way, x, y);
    const Vector2 fog = shot_.FogRange;
    // With fog from 10 to 30, a distance of 15 gives a share of 0.25. The sky has returned above
    // and gets no fog.
    return fog.Y > fog.X
               ? Mix(color, shot_.FogColor, ToShare((Length(way) - fog.X) / (fog.Y - fog.X)))
               : color;
  }

  Vector3 Shade(const StageTriangle& triangle, const Vector3& point, int x, int y) const {
    const auto& [a, b, c] = triangle.Corners;
    const Vector3 area = Cross(b - a, c - a);
    // The share of corner b is the area of the triangle opposite it over the whole area, so it is
    // 1 at b and 0 along the opposite edge. Measured in space rather than in the picture, the
    // shares need no correction for perspective.
    const float of_b = Dot(Cross(point - a, c - a), area) / Dot(area, area);
    const float of_c = Dot(Cross(b - a, point - a), area) / Dot(area, area);
    const auto blend = [&](const auto& values) {
      return values[0] * (1 - of_b - of_c) + values[1] * of_b + values[2] * of_c;
    };
    const StageSurface& surface = *triangle.Surface;
    Vector3 color = triangle.Color;
    if (surface.Pattern) {
      color =
          Scale(color, LookUp(*surface.Pattern, blend(triangle.Coordinates), 0, /*repeats=*/true));
    }
    if (!surface.IsLit) return color;

    const Vector3 normal = Normalized(blend(triangle.Normals));
    const Vector3 to_eye = Normalized(shot_.View.Eye - point);
    const float slant = Dot(normal, shot_.ToSun);
    const float sun = slant > 0 ? GetSunShare(point, normal) : 0;
    // Goes from the light below to the light above as the normal turns upwards; a vertical wall
    // gets half of each.
    const Vector3 ambient = Mix(shot_.FromBelow, shot_.FromAbove, normal.Y / 2 + 0.5F);
    color = Scale(color, ambient * GetOpenness(point, normal, x, y) +
                             shot_.Sunlight * std::max(slant, 0.0F) * sun);
    float gloss = ToShare(Dot(normal, Normalized(to_eye + shot_.ToSun)));
    // Squaring five times gives the 32nd power, which keeps the highlight small: 0.9 drops to
    // about 0.03.
    for (int i = 0; i < 5; i++) gloss *= gloss;
    const float edge = 1 - ToShare(Dot(normal, to_eye));
    // The rim light grows with the square of `edge` and ends where the slant towards the sun
    // reaches 0.3.
    color += shot_.Sunlight * gloss * sun * (0.14F + surface.Reflectivity) +
             shot_.RimLight * edge * edge * ToShare(0.3F - slant);
    if (!shot_.Sky || surface.Reflectivity <= 0) return color;
    // The direction to the eye, mirrored at the normal, is where the reflected sky lies.
    return Mix(color, GetSky(normal * 2 * Dot(normal, to_eye) - to_eye), surface.Reflectivity);
  }

  float GetSunShare(const Vector3& point, const Vector3& normal) const {
    const float pixel = 2 * shot_.Reach / static_cast<float>(GetShadowPixels());
    // Moves the point off its surface by a few shadow pixels. Otherwise, the coarse depths of the
    // sun's picture would make surfaces cast shadows on themselves.
    const Vector3 at = sunlit_.Project(point + (normal * 3 + shot_.ToSun * 2) * pixel);
    const auto size = static_cast<float>(GetShadowPixels());
    // Nothing is known outside the sun's picture, so points there count as lit.
    if (at.X < 0 || at.Y < 0 || at.X >= size || at.Y >= size) return 1;
    int lit = 0;
    for (const Vector2 side : around_) {
      // Lit if the sun sees nothing nearer there than the point. Eight tests around it soften the
      // shadow's edge: 6 lit ones give 0.75.
      if (sunlit_.Get(RoundDown(at.X + side.X * 1.8F), RoundDown(at.Y + side.Y * 1.8F)).Nearness <=
          at.Z) {
        lit++;
      }
    }
    return static_cast<float>(lit) / static_cast<float>(around_.size());
  }

  /// How much ambient light reaches the point: less than 1 if other things are close to it.
  float GetOpenness(const Vector3& point, const Vector3& normal, int x, int y) const {
    // Neighbouring samples use different radii; a pixel of the photo averages the samples.
    const float share = static_cast<float>((x % fineness_) * fineness_ + y % fineness_ + 1) /
                        static_cast<float>(fineness_ * fineness_);
    // Converts a length in space to pixels: a corner size of 0.1, a scale of 750 and a nearness of
    // 0.2 give 15 pixels, times the sample's share.
    const float radius = shot_.CornerSize * share * seen_.GetScale() * seen_.Get(x, y).Nearness;
    float closed = 0;
    for (const Vector2 side : around_) {
      const int other_x = x + RoundDown(side.X * radius + 0.5F);
      const int other_y = y + RoundDown(side.Y * radius + 0.5F);
      const float nearness = seen_.Get(other_x, other_y).Nearness;
      // The background closes nothing off, and its nearness of 0 can't be divided by.
      if (nearness == 0) continue;
      const Vector3 way = shot_.View.Eye + seen_.GetRay(other_x, other_y) / nearness - point;
      const float distance = std::max(Length(way), 1e-5F);
      // The first factor ignores things that barely rise above the surface. The second fades from
      // one corner size to two, so that something far in front doesn't darken what is behind it.
      closed +=
          ToShare(Dot(way, normal) / distance - 0.15F) * ToShare(2 - distance / shot_.CornerSize);
    }
    return 1 - ToShare(1.3F * closed / static_cast<float>(around_.size()));
  }

  /// Whether the pixel lies beside something that is well in front of it.
  bool IsOutline(int x, int y) const {
    if (shot_.Outline <= 0) return false;
    const float own = seen_.Get(x, y).Nearness;
    // The line is wider on the background than on things: an outline of 2 at a fineness of 3
    // reaches 6 samples there, but 3.6 here.
    const float radius = shot_.Outline * static_cast<float>(fineness_) * (own > 0 ? 0.6F : 1);
    return std::ranges::any_of(around_, [&](Vector2 side) {
      const int right = RoundDown(side.X * radius + 0.5F);
      const int up = RoundDown(side.Y * radius + 0.5F);
      const float other = seen_.Get(x + right, y + up).Nearness;
      // On the background, anything nearby makes an outline. On a thing, a neighbour that isn't
      // nearer makes none.
      if (other <= own || own == 0) return other > own;
      // A slanted surface has no outline: there, the opposite neighbour is farther away by as much
      // as this one is nearer.
      const float expected = std::max(own, 2 * own - seen_.Get(x - right, y - up).Nearness);
      // Compares distances, not nearnesses. With 0.5 here, 0.6 on one side and 0.4 on the other,
      // 0.6 is expected, so an even slope leaves no gap.
      return 1 / expected - 1 / other > shot_.CornerSize * 1.5F;
    });
  }

  Vector3 GetSky(const Vector3& direction) const {
    const auto [side, point] = FindOnSky(direction);
    return Scale(LookUp(*shot_.Sky, point, side, /*repeats=*/false), shot_.SkyTint);
  }

  const Shot& shot_;
  int fineness_;
  // Owned here because the depth pictures keep pointers to its elements: it must not change after
  // the constructor.
  std::vector<StageTriangle> triangles_;
  DepthPicture seen_;
  DepthPicture sunlit_;
  std::array<Vector2, 8> around_;
};

}  // namespace

Pellix::Picture TakePhoto(const Stage& stage, const Shot& shot) {
  const Exposure exposure(stage, shot);
  Pellix::Picture photo = {shot.Width, shot.Height, {}};
  // Rows go from the bottom up, as in DepthPicture.
  for (int y = 0; y < shot.Height; y++) {
    for (int x = 0; x < shot.Width; x++) photo.Pixels.emplace_back(exposure.GetPixel(x, y));
  }
  return photo;
}

}  // namespace Vantor
