/*
 * Works out what a view needs for its lighting. `FitShadows` turns the corners of the camera's
 * visible area into the light's axes and wraps a box around them, which becomes the shadow map's
 * projection. `GetViewValues` packs the camera, sun, ambient light and fog into vectors.
 */
#include "platform/rendering/lighting.h"

#include <algorithm>

#include "platform/math/bounds.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/light.h"
#include "platform/rendering/render_settings.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

namespace {

/// Things up to this many world units from the visible area, towards the light, cast shadows on it.
constexpr float kCasterReach = 50;

Vector4 ToVector(const Color& color, float scale, float w) {
  return {color.R * scale, color.G * scale, color.B * scale, w};
}

}  // namespace

ShadowBox FitShadows(const Camera& camera, const Light& sun, int map_size) {
  const Quaternion rotation = sun.GetObject()->GetRotation();
  const Quaternion to_light = rotation.Inverse();
  const float near = camera.GetNearPlane();
  // At least one unit of depth is asked for, so a shadow distance of 0 with a near plane of 0.3
  // gives 1.3, unless the camera's far plane is closer.
  const float far = std::min(camera.GetFarPlane(), std::max(sun.GetShadowDistance(), near + 1));
  Box box;
  // The bits of `corner` choose the sides: 5 is binary 101, which gives {1, 0, far}.
  for (int corner = 0; corner < 8; corner++) {
    box.Add(to_light *
            camera.ViewportToWorldPoint(
                {corner & 1 ? 1.0F : 0.0F, corner & 2 ? 1.0F : 0.0F, corner & 4 ? far : near}));
  }
  const Bounds seen = box.GetBounds();
  Vector2 center = {seen.Center.X, seen.Center.Y};
  Vector2 half_size = {seen.HalfSize.X, seen.HalfSize.Y};
  if (sun.GetShadowProjection() == ShadowProjection::StableFit) {
    // The edges of shadows keep still if the box has a constant width, and only moves by whole
    // pixels of the map. It is wide enough for every direction of the camera.
    const Vector3 corner = camera.ViewportToWorldPoint({1, 1, far});
    const float width = Length(corner - camera.ViewportToWorldPoint({0, 0, far}));
    const float length = Length(corner - camera.ViewportToWorldPoint({0, 0, near}));
    // Rounding up hides tiny differences in the lengths between frames. A diagonal of 63 gives a
    // reach of 32; with a map of 1024, a pixel is 0.0625 wide, and a center of 10.04 moves to
    // 10.0625.
    const float reach = std::ceil(std::max(width, length) / 2);
    const float pixel = 2 * reach / static_cast<float>(map_size);
    half_size = {reach, reach};
    center = {std::round(center.X / pixel) * pixel, std::round(center.Y / pixel) * pixel};
  }
  // Light travels towards larger z here, so only the start moves back to include casters.
  const float start = seen.GetMin().Z - kCasterReach;
  const float end = seen.GetMax().Z;
  // The view's position has z = 0 in the light's axes, so `start` and `end` can serve as planes
  // unchanged.
  return {Matrix4::Orthographic(half_size.X, half_size.Y, start, end) *
              Matrix4::View(rotation * Vector3{center.X, center.Y, 0}, rotation),
          end - start};
}

ViewValues GetViewValues(const Camera& camera, const Light* sun) {
  const RenderSettings& settings = RenderSettings::Get();
  const Vector3 eye = camera.GetObject()->GetPosition();
  ViewValues values;
  values.ViewProjection = camera.GetViewProjection();
  values.Eye = {eye.X, eye.Y, eye.Z, 0};
  if (sun) {
    const Vector3 forward = sun->GetObject()->GetForward();
    // Points towards the light, against its rays.
    values.LightDirection = {-forward.X, -forward.Y, -forward.Z, 0};
    values.LightColor = ToVector(sun->GetColor(), sun->GetIntensity(), 0);
  }
  std::ranges::transform(settings.GetAmbientLight(), values.Ambient,
                         [](const Color& color) { return ToVector(color, 1, 0); });
  const Fog& fog = settings.SceneFog;
  // 0 means no fog, so the modes are shifted up by 1. The result travels in the w of the fog's
  // colour.
  const float fog_mode = fog.Enabled ? static_cast<float>(fog.Mode) + 1 : 0;
  values.FogColor = ToVector(fog.Tint, 1, fog_mode);
  values.FogRange = {fog.Start, fog.End, fog.Density, 0};
  return values;
}

}  // namespace Pellix::inline Platform
