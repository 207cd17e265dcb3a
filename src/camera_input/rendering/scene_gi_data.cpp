/*
 * Lets text settings fill a `SceneGIData` by name, and finds that component on a loaded asset.
 * `Register` ties each name to a function: `SettingOf` serves direct fields, `Apply` serves fields
 * of nested groups, and `ApplyRendererData` parses its own format. Settings can be looked up by
 * name only after `Register` has run.
 */
#include "camera_input/rendering/scene_gi_data.h"

#include "platform/blueprints/component_types.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

// `Group` selects a nested struct and `Member` a field in it: `Apply<kFog, &Fog::Density>` writes
// to `FogSettings.Density`. The cast is unchecked, so this may be registered only for
// `SceneGIData`.
template <auto Group, auto Member>
static bool Apply(Component& component, const SettingValue& text) {
  return text.Read(static_cast<SceneGIData&>(component).*Group.*Member);
}

/// Entries are "[OWNER/]OBJECT LIGHTMAP [SCALE OFFSET]", such as "ground 0". Only a name that
/// several objects have needs its owner.
static bool ApplyRendererData(Component& component, const SettingValue& text) {
  std::vector<std::string> entries;
  text.Read(entries);
  bool is_sound = true;
  for (const std::string& entry : entries) {
    // A missing space counts as the end of the entry. In "west/wall 2 0.5 0.5 0 0.25", the name
    // ends at 9 and the index at 11; in "ground", both end at 6.
    const size_t name_end = std::min(entry.find(' '), entry.size());
    const size_t index_end = std::min(entry.find(' ', name_end + 1), entry.size());
    const auto read = [&](size_t begin, size_t end, auto& value) {
      return SettingValue{std::string_view(entry).substr(begin, end - begin), text.FindAsset}.Read(
          value);
    };
    RendererGIData data;
    const size_t slash = entry.substr(0, name_end).rfind('/');
    // Without a slash, `npos + 1` wraps to 0 and the length comes to `name_end`, so the whole name
    // is taken. In "west/wall", the slash at 4 gives "wall", and the owner becomes "west".
    data.ObjectId = entry.substr(slash + 1, name_end - slash - 1);
    if (slash != std::string::npos) data.OwnerId = entry.substr(0, slash);
    // The index is required, and scale and offset keep their defaults if left out. `&=` lets the
    // loop go on after an unsound entry, while `&&` prevents reading past the end.
    is_sound &=
        name_end < entry.size() && read(name_end + 1, index_end, data.Place.Index) &&
        (index_end == entry.size() || read(index_end + 1, entry.size(), data.Place.ScaleOffset));
    // Entries are added to those already present, and an unsound one is added too; only the result
    // tells of it.
    static_cast<SceneGIData&>(component).RendererData.push_back(std::move(data));
  }
  return is_sound;
}

// The aliases are needed because, inside the class, `SkyboxSettings` and `RealtimeLighting` name
// the fields and hide the types. Names may differ from their fields: "ColorLookup" sets
// `ColorCorrectionLUT3D`.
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
                      SettingOf<&SceneGIData::CharReflection>("CharReflection"),
                      SettingOf<&SceneGIData::CharReflectionIntensity>("CharReflectionIntensity"),
                      SettingOf<&SceneGIData::SpecularModulation>("SpecularModulation"),
                      SettingOf<&SceneGIData::LightProbes>("LightProbes"),
                      SettingOf<&SceneGIData::LightmapTextures>("LightmapTextures"),
                      {"RendererData", ApplyRendererData},
                      SettingOf<&SceneGIData::ColorCorrectionLUT3D>("ColorLookup"),
                      SettingOf<&SceneGIData::SkyBox>("SkyBox"),
                      {"SkyboxTexture", Apply<kSky, &Sky::SkyboxTexture>},
                      {"SkyboxTint", Apply<kSky, &Sky::TintColor>},
                      {"SkyboxRotation", Apply<kSky, &Sky::Rotation>},
                      {"SkyboxExposure", Apply<kSky, &Sky::Exposure>},
                      {"Fog", Apply<kFog, &Fog::Enabled>},
                      {"FogColor", Apply<kFog, &Fog::Tint>},
                      {"FogMode", Apply<kFog, &Fog::Mode>},
                      {"FogDensity", Apply<kFog, &Fog::Density>},
                      {"FogStart", Apply<kFog, &Fog::Start>},
                      {"FogEnd", Apply<kFog, &Fog::End>},
                      {"LightColor", Apply<kSun, &Sun::LightColor>},
                      {"LightIntensity", Apply<kSun, &Sun::LightIntensity>},
                      {"LightRotation", Apply<kSun, &Sun::LightRotation>},
                      {"ShadowStrength", Apply<kSun, &Sun::ShadowStrength>},
                      {"ShadowBias", Apply<kSun, &Sun::ShadowBias>},
                      {"ShadowNormalBias", Apply<kSun, &Sun::ShadowNormalBias>},
                      {"ShadowDistance", Apply<kSun, &Sun::ShadowDistance>},
                      {"ShadowProjection", Apply<kSun, &Sun::ShadowProjection>}});
}

// Returns null for a null asset, one that isn't a `SceneObject`, or one without the component.
// Callers therefore treat an unfinished load and an unsuitable asset alike.
Ref<SceneGIData> SceneGIData::Of(const Ref<EngineObject>& asset) {
  const Ref<SceneObject> blueprint = As<SceneObject>(asset);
  return blueprint ? blueprint->Get<SceneGIData>() : nullptr;
}

}  // namespace Pellix
