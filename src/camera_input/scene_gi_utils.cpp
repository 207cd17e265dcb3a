/*
 * Applies the fog, sky and sun of a light pack to global settings and the scene, and removes them
 * again. The sky material is held by `RenderSettings` and the light by the pack, so `Clear` must
 * get the pack that was applied.
 */
#include "camera_input/scene_gi_utils.h"

#include "camera_input/scene_gi_data.h"
#include "core/logging/debug.h"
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
  // The parameters are copied into the material, so later changes to `sky` show only when the pack
  // is applied again.
  const auto material = CreateAsset<Material>(shader, sky.SkyboxTexture->GetName());
  material->SetTexture(Shader::GetPropertyId("_Tex"), sky.SkyboxTexture);
  material->SetColor(Shader::GetPropertyId("_Tint"), sky.TintColor);
  material->SetFloat(Shader::GetPropertyId("_Rotation"), sky.Rotation);
  material->SetFloat(Shader::GetPropertyId("_Exposure"), sky.Exposure);
  return material;
}

// Destroys the material it replaces, so the current one must not be passed in. Ambient light
// follows the sky, or is flat without one.
void SetSkyboxMaterial(const Ref<Material>& material) {
  RenderSettings& settings = RenderSettings::Get();
  Destroy(settings.SkyMaterial);
  settings.SkyMaterial = material;
  settings.Ambient = material ? AmbientMode::Skybox : AmbientMode::Flat;
  settings.UpdateEnvironment();
}

void SetRealtimeLighting(RealtimeLighting& sun) {
  Destroy(sun.LightObject);
  // The old light is already gone here, so a strength of 0 or less also switches off an earlier
  // sun and leaves the shadow settings untouched.
  if (sun.ShadowStrength <= 0) return;
  // Distance and fit are global quality settings, not properties of this light.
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

}  // namespace

void SceneGIUtils::ApplyBundledSceneGIData(SceneGIData& pack) {
  RenderSettings::Get().SceneFog = pack.FogSettings;
  SetSkyboxMaterial(CreateSkyboxMaterial(pack.SkyboxSettings));
  SetRealtimeLighting(pack.RealtimeLighting);
}

void SceneGIUtils::Clear(SceneGIData& pack) {
  RenderSettings::Get().SceneFog.Enabled = false;
  SetSkyboxMaterial(nullptr);
  Destroy(pack.RealtimeLighting.LightObject);
}

}  // namespace Pellix
