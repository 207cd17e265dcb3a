#include "platform/rendering/lighting.h"

#include <algorithm>
#include <limits>

#include "platform/rendering/camera.h"
#include "platform/rendering/light.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/render_settings.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

namespace {

/// How far towards the light things can stand and still throw a shadow into the box.
constexpr float kCasterReach = 50;

struct Range {
  float Low = std::numeric_limits<float>::max();
  float High = std::numeric_limits<float>::lowest();

  void Include(float value) {
    Low = std::min(Low, value);
    High = std::max(High, value);
  }
  float GetCenter() const { return (Low + High) / 2; }
  float GetHalfSize() const { return (High - Low) / 2; }
};

Vector4 ToVector(const Color& color, float scale, float w) {
  return {color.R * scale, color.G * scale, color.B * scale, w};
}

}  // namespace

ShadowBox FitShadows(const Camera& camera, const Light& sun, const QualitySettings& quality,
                     int map_size) {
  const Quaternion rotation = sun.GetObject()->GetRotation();
  const Quaternion to_light = rotation.Inverse();
  const float near = camera.GetNearPlane();
  const float far = std::min(camera.GetFarPlane(), std::max(quality.ShadowDistance, near + 1));
  Range x;
  Range y;
  Range z;
  for (int corner = 0; corner < 8; corner++) {
    const Vector3 point =
        to_light * camera.ViewportToWorldPoint({corner & 1 ? 1.0F : 0.0F, corner & 2 ? 1.0F : 0.0F,
                                                corner & 4 ? far : near});
    x.Include(point.X);
    y.Include(point.Y);
    z.Include(point.Z);
  }
  Vector2 center = {x.GetCenter(), y.GetCenter()};
  Vector2 half_size = {x.GetHalfSize(), y.GetHalfSize()};
  if (quality.ShadowFit == ShadowProjection::StableFit) {
    // A box that never changes its size, moved by whole pixels of the map, keeps the edges of
    // shadows still. It holds the view whichever way the camera turns.
    const Vector3 corner = camera.ViewportToWorldPoint({1, 1, far});
    const float width = Length(corner - camera.ViewportToWorldPoint({0, 0, far}));
    const float length = Length(corner - camera.ViewportToWorldPoint({0, 0, near}));
    const float reach = std::ceil(std::max(width, length) / 2);
    const float pixel = 2 * reach / static_cast<float>(map_size);
    half_size = {reach, reach};
    center = {std::round(center.X / pixel) * pixel, std::round(center.Y / pixel) * pixel};
  }
  const float start = z.Low - kCasterReach;
  return {Matrix4::Orthographic(half_size.X, half_size.Y, start, z.High) *
              Matrix4::View(rotation * Vector3{center.X, center.Y, 0}, rotation),
          z.High - start};
}

ViewValues GetViewValues(const Camera& camera, const Light* sun) {
  const RenderSettings& settings = RenderSettings::Get();
  const Vector3 eye = camera.GetObject()->GetPosition();
  ViewValues values;
  values.ViewProjection = camera.GetViewProjection();
  values.Eye = {eye.X, eye.Y, eye.Z, 0};
  if (sun) {
    const Vector3 forward = sun->GetObject()->GetForward();
    values.LightDirection = {-forward.X, -forward.Y, -forward.Z, 0};
    values.LightColor = ToVector(sun->GetColor(), sun->GetIntensity(), 0);
  }
  std::ranges::transform(settings.GetAmbientLight(), values.Ambient,
                         [](const Color& color) { return ToVector(color, 1, 0); });
  const Fog& fog = settings.SceneFog;
  const float fog_mode = fog.Enabled ? static_cast<float>(fog.Mode) + 1 : 0;
  values.FogColor = ToVector(fog.Tint, 1, fog_mode);
  values.FogRange = {fog.Start, fog.End, fog.Density, settings.ReflectionIntensity};
  return values;
}

}  // namespace Pellix::inline Platform
