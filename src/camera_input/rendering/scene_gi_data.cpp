#include "camera_input/rendering/scene_gi_data.h"

#include "platform/blueprints/component_types.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

template <auto Group, auto Member>
static bool Apply(Component& component, const SettingValue& text) {
  return text.Read(static_cast<SceneGIData&>(component).*Group.*Member);
}

void SceneGIData::Register() {
  using Sky = Pellix::SkyboxSettings;
  using Sun = Pellix::RealtimeLighting;
  constexpr auto kSky = &SceneGIData::SkyboxSettings;
  constexpr auto kFog = &SceneGIData::FogSettings;
  constexpr auto kSun = &SceneGIData::RealtimeLighting;
  ComponentType::Register<SceneGIData>(
      "SceneGIData", {SettingOf<&SceneGIData::LevelName>("LevelName"),
                      SettingOf<&SceneGIData::ReflectionCubemap>("ReflectionCubemap"),
                      SettingOf<&SceneGIData::ReflectionIntensity>("ReflectionIntensity"),
                      SettingOf<&SceneGIData::LightmapTextures>("LightmapTextures"),
                      SettingOf<&SceneGIData::ColorCorrectionLUT3D>("ColorLookup"),
                      {"SkyboxTexture", Apply<kSky, &Sky::SkyboxTexture>},
                      {"SkyboxTint", Apply<kSky, &Sky::TintColor>},
                      {"SkyboxRotation", Apply<kSky, &Sky::Rotation>},
                      {"SkyboxExposure", Apply<kSky, &Sky::Exposure>},
                      {"Fog", Apply<kFog, &Fog::Enabled>},
                      {"FogColor", Apply<kFog, &Fog::Tint>},
                      {"FogStart", Apply<kFog, &Fog::Start>},
                      {"FogEnd", Apply<kFog, &Fog::End>},
                      {"LightColor", Apply<kSun, &Sun::LightColor>},
                      {"LightIntensity", Apply<kSun, &Sun::LightIntensity>},
                      {"LightRotation", Apply<kSun, &Sun::LightRotation>},
                      {"ShadowStrength", Apply<kSun, &Sun::ShadowStrength>},
                      {"ShadowBias", Apply<kSun, &Sun::ShadowBias>},
                      {"ShadowNormalBias", Apply<kSun, &Sun::ShadowNormalBias>},
                      {"ShadowDistance", Apply<kSun, &Sun::ShadowDistance>}});
}

Ref<SceneGIData> SceneGIData::Of(const Ref<EngineObject>& asset) {
  const Ref<SceneObject> blueprint = As<SceneObject>(asset);
  return blueprint ? blueprint->Get<SceneGIData>() : nullptr;
}

}  // namespace Pellix
