/*
 * Writes a light pack's fog, sky, reflections, light probes, sun and lightmaps into the global
 * `RenderSettings` and the scene, and takes them out again. The pack itself is only read, apart
 * from `RealtimeLighting.LightObject`, which remembers the created light; `Clear` therefore needs
 * the same pack that was applied. Lightmaps are appended and the pack's indices are not shifted,
 * so an earlier pack has to be cleared before the next one is applied.
 */
#include "camera_input/rendering/scene_gi_utils.h"

#include "camera_input/rendering/scene_gi_data.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "platform/rendering/light.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

namespace {

/// Null if the pack has no sky, or if the sky's shader is missing.
Ref<Material> CreateSkyboxMaterial(const SceneGIData& pack) {
  const Ref<Cubemap>& texture = pack.GetSky();
  if (!texture) return nullptr;
  const Ref<Shader> shader = Shader::Find(SceneGIUtils::SHADER_SKYBOX);
  if (!shader) {
    Debug::LogErrorFormat("Could not find skybox shader {0}", SceneGIUtils::SHADER_SKYBOX);
    return nullptr;
  }
  // Created anew for each application; `SetSkyboxMaterial` destroys it when the next sky, or none,
  // replaces it.
  const auto material = CreateAsset<Material>(shader, texture->GetName());
  const SkyboxSettings& sky = pack.SkyboxSettings;
  material->SetTexture(Shader::GetPropertyId("_Tex"), texture);
  material->SetColor(Shader::GetPropertyId("_Tint"), sky.TintColor);
  material->SetFloat(Shader::GetPropertyId("_Rotation"), sky.Rotation);
  material->SetFloat(Shader::GetPropertyId("_Exposure"), sky.Exposure);
  return material;
}

// Takes over `material` and destroys the one it replaces, so the current sky material must not be
// passed in again. Null removes the sky and makes the ambient light flat. The environment is
// updated last, when both the material and the ambient mode are in place.
void SetSkyboxMaterial(const Ref<Material>& material) {
  RenderSettings& settings = RenderSettings::Get();
  Destroy(settings.SkyMaterial);
  settings.SkyMaterial = material;
  settings.Ambient = material ? AmbientMode::Skybox : AmbientMode::Flat;
  settings.UpdateEnvironment();
}

void SetRealtimeLighting(RealtimeLighting& sun) {
  // Comes before the strength check, so that applying a pack twice leaves one light, and a
  // strength of 0 leaves none.
  Destroy(sun.LightObject);
  if (sun.ShadowStrength <= 0) return;
  sun.LightObject = SceneObject::Create(SceneGIUtils::SHADOW_LIGHT_NAME);
  sun.LightObject->SetEulerAngles(sun.LightRotation);
  Light& light = *sun.LightObject->Add<Light>();
  light.SetColor(sun.LightColor);
  light.SetIntensity(sun.LightIntensity);
  light.SetShadows(LightShadows::Hard);
  light.SetShadowStrength(sun.ShadowStrength);
  light.SetShadowBias(sun.ShadowBias);
  light.SetShadowNormalBias(sun.ShadowNormalBias);
  light.SetShadowDistance(sun.ShadowDistance);
  light.SetShadowProjection(sun.ShadowProjection);
}

void SetReflection(const Ref<Cubemap>& scene, const Ref<Cubemap>& figures, float intensity,
                   float figures_intensity, float lightmap_modulation) {
  RenderSettings& settings = RenderSettings::Get();
  settings.CustomReflection = scene;
  settings.Reflection = scene ? ReflectionMode::Custom : ReflectionMode::Skybox;
  settings.ReflectionIntensity = intensity;
  // Characters fall back to the scene's cubemap but keep their own intensity: with no `figures`
  // and intensities 1 and 0.5, both use `scene`, the characters at 0.5.
  settings.CharacterReflection = figures ? figures : scene;
  settings.CharacterReflectionIntensity = figures_intensity;
  settings.LightmapSpecularModulation = lightmap_modulation;
}

/// The first object of this name in the tree of `root`, or, if that is null, in the whole scene.
Ref<SceneObject> FindObject(const Ref<SceneObject>& root, const std::string& name) {
  return root ? EngineUtils::FindChildWithName(root, name) : Scene::Find(name);
}

Ref<SceneObject> FindLitObject(const Ref<SceneObject>& root, const RendererGIData& data) {
  if (data.OwnerId.empty()) return FindObject(root, data.ObjectId);
  const Ref<SceneObject> owner = FindObject(root, data.OwnerId);
  // A missing owner must end the search here, because `FindObject` takes a null root to mean the
  // whole scene and could return an object of the same name elsewhere.
  return owner ? FindObject(owner, data.ObjectId) : nullptr;
}

void SetLightmaps(const SceneGIData& pack, const Ref<SceneObject>& root) {
  for (const Ref<Texture>& texture : pack.LightmapTextures) {
    RenderSettings::Get().Lightmaps.push_back({texture, nullptr});
  }
  for (const RendererGIData& data : pack.RendererData) {
    const Ref<SceneObject> object = FindLitObject(root, data);
    const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
    // Entries whose object or renderer is not found are skipped, and the rest still apply.
    if (!renderer) continue;
    renderer->Lightmap = data.Place;
    // A negative index means no lightmap, as in `ClearLightmaps`; such a renderer keeps its light
    // probes and its static flag.
    if (data.Place.Index < 0) continue;
    object->SetStatic(true);
    renderer->LightProbes = LightProbeUsage::Off;
  }
}

/// Also resets the lightmap indices of renderers, which would refer to other lightmaps in the next
/// pack.
void ClearLightmaps() {
  RenderSettings::Get().Lightmaps.clear();
  // Covers the whole scene, since `Clear` is not told which `root` the pack was applied to.
  std::vector<Ref<MeshRenderer>> renderers;
  Scene::FindAll(renderers);
  for (const Ref<MeshRenderer>& renderer : renderers) renderer->Lightmap.Index = -1;
}

}  // namespace

void SceneGIUtils::ApplyBundledSceneGIData(SceneGIData& pack, const Ref<SceneObject>& root) {
  RenderSettings::Get().SceneFog = pack.FogSettings;
  SetSkyboxMaterial(CreateSkyboxMaterial(pack));
  SetReflection(pack.ReflectionCubemap, pack.CharReflection, pack.ReflectionIntensity,
                pack.CharReflectionIntensity, pack.SpecularModulation);
  RenderSettings::Get().LightProbes = pack.LightProbes;
  SetRealtimeLighting(pack.RealtimeLighting);
  SetLightmaps(pack, root);
}

void SceneGIUtils::Clear(SceneGIData& pack) {
  // Only the switch is reset; the other fog values stay until the next pack overwrites them.
  RenderSettings::Get().SceneFog.Enabled = false;
  SetSkyboxMaterial(nullptr);
  // The numbers equal the defaults of `SceneGIData`.
  SetReflection(nullptr, nullptr, 1, 1, 0);
  RenderSettings::Get().LightProbes = nullptr;
  ClearLightmaps();
  Destroy(pack.RealtimeLighting.LightObject);
}

}  // namespace Pellix
