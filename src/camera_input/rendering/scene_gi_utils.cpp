#include "camera_input/rendering/scene_gi_utils.h"

#include "camera_input/rendering/scene_gi_data.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "platform/rendering/light.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

namespace {

/// Null for no sky.
Ref<Material> CreateSkyboxMaterial(const SkyboxSettings& sky) {
  if (!sky.SkyboxTexture) return nullptr;
  const Ref<Shader> shader = Shader::Find(SceneGIUtils::SHADER_SKYBOX);
  if (!shader) {
    Debug::LogErrorFormat("Could not find skybox shader {0}", SceneGIUtils::SHADER_SKYBOX);
    return nullptr;
  }
  const auto material = CreateAsset<Material>(shader, sky.SkyboxTexture->GetName());
  material->SetTexture(Shader::GetPropertyId("_Tex"), sky.SkyboxTexture);
  material->SetColor(Shader::GetPropertyId("_Tint"), sky.TintColor);
  material->SetFloat(Shader::GetPropertyId("_Rotation"), sky.Rotation);
  material->SetFloat(Shader::GetPropertyId("_Exposure"), sky.Exposure);
  return material;
}

void SetSkyboxMaterial(const Ref<Material>& material) {
  RenderSettings& settings = RenderSettings::Get();
  Destroy(settings.SkyMaterial);
  settings.SkyMaterial = material;
  settings.Ambient = material ? AmbientMode::Skybox : AmbientMode::Flat;
  settings.UpdateEnvironment();
}

void SetRealtimeLighting(RealtimeLighting& sun) {
  Destroy(sun.LightObject);
  if (sun.ShadowStrength <= 0) return;
  QualitySettings::Get().ShadowDistance = sun.ShadowDistance;
  QualitySettings::Get().ShadowFit = sun.ShadowProjection;
  sun.LightObject = SceneObject::Create(SceneGIUtils::SHADOW_LIGHT_NAME);
  sun.LightObject->SetEulerAngles(sun.LightRotation);
  Light& light = *sun.LightObject->Add<Light>();
  light.SetColor(sun.LightColor);
  light.SetIntensity(sun.LightIntensity);
  light.SetShadows(LightShadows::Hard);
  light.SetShadowStrength(sun.ShadowStrength);
  light.SetShadowBias(sun.ShadowBias);
  light.SetShadowNormalBias(sun.ShadowNormalBias);
}

void SetReflection(const Ref<Cubemap>& cubemap, float intensity) {
  RenderSettings& settings = RenderSettings::Get();
  settings.CustomReflection = cubemap;
  settings.Reflection = cubemap ? ReflectionMode::Custom : ReflectionMode::Skybox;
  settings.ReflectionIntensity = intensity;
}

void SetLightmaps(const SceneGIData& pack, const Ref<SceneObject>& root) {
  for (const Ref<Texture>& texture : pack.LightmapTextures) {
    RenderSettings::Get().Lightmaps.push_back({texture, nullptr});
  }
  if (!root) return;
  for (const RendererGIData& data : pack.RendererData) {
    const Ref<SceneObject> owner =
        data.OwnerId.empty() ? root : EngineUtils::FindChildWithName(root, data.OwnerId);
    const Ref<SceneObject> object =
        owner ? EngineUtils::FindChildWithName(owner, data.ObjectId) : nullptr;
    const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
    if (!renderer) continue;
    renderer->Lightmap = data.Place;
    if (data.Place.Index < 0) continue;
    object->SetStatic(true);
    renderer->LightProbes = LightProbeUsage::Off;
  }
}

}  // namespace

void SceneGIUtils::ApplyBundledSceneGIData(SceneGIData& pack, const Ref<SceneObject>& root) {
  RenderSettings::Get().SceneFog = pack.FogSettings;
  SetSkyboxMaterial(CreateSkyboxMaterial(pack.SkyboxSettings));
  SetReflection(pack.ReflectionCubemap, pack.ReflectionIntensity);
  SetRealtimeLighting(pack.RealtimeLighting);
  SetLightmaps(pack, root);
}

void SceneGIUtils::Clear(SceneGIData& pack) {
  RenderSettings::Get().SceneFog.Enabled = false;
  SetSkyboxMaterial(nullptr);
  SetReflection(nullptr, 1);
  RenderSettings::Get().Lightmaps.clear();
  Destroy(pack.RealtimeLighting.LightObject);
}

}  // namespace Pellix
