/*
 * Holds the scene's surroundings and derives light and reflections from the sky's cubemap.
 * `UpdateEnvironment` sets the flat light first and replaces it only if it finds a sky; the result
 * stays until the next call. `GetReflection` looks up the sky each time, so it needs no update.
 */
#include "platform/rendering/render_settings.h"

namespace Pellix::inline Platform {

namespace {

RenderSettings render_settings;

const int kSkyTexture = Shader::GetPropertyId("_Tex");

/// The sky's cubemap; null if there is none.
Ref<Cubemap> GetSky(const Ref<Material>& material) {
  // A texture of another type gives null, like a missing one.
  return material ? dynamic_cast<Cubemap*>(material->GetTexture(kSkyTexture).Get()) : nullptr;
}

}  // namespace

RenderSettings& RenderSettings::Get() { return render_settings; }

std::array<Color, 3> RenderSettings::GetFlatLight() {
  constexpr Color kDusk = {0.36F, 0.38F, 0.42F, 1};
  return {kDusk, kDusk, kDusk};
}

void RenderSettings::UpdateEnvironment() {
  ambient_light_ = GetFlatLight();
  const Ref<Cubemap> sky = Ambient == AmbientMode::Skybox ? GetSky(SkyMaterial) : nullptr;
  if (!sky) return;
  const Color tint = SkyMaterial->GetColor(Shader::GetPropertyId("_Tint"));
  // Doubled as in the sky's shader, where a tint of one half changes nothing.
  const float scale = 2 * SkyMaterial->GetFloat(Shader::GetPropertyId("_Exposure"));
  const auto average = [&](std::initializer_list<int> sides) {
    Color sum = {0, 0, 0, 1};
    for (const int side : sides) {
      const Color color = sky->GetAverage(side);
      // With exposure 1, `scale` is 2 and each of four sides has a part of 0.5; a tint of 0.5
      // makes that 0.25, a plain mean.
      const float part = scale / static_cast<float>(sides.size());
      sum = {sum.R + color.R * tint.R * part, sum.G + color.G * tint.G * part,
             sum.B + color.B * tint.B * part, 1};
    }
    return sum;
  };
  ambient_light_ = {average({2}), average({0, 1, 4, 5}), average({3})};
}

Ref<Texture> RenderSettings::GetReflection() const {
  if (Reflection == ReflectionMode::Custom) return CustomReflection;
  return GetSky(SkyMaterial);
}

}  // namespace Pellix::inline Platform
