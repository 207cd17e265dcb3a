#pragma once

#include <string>
#include <vector>

#include "platform/rendering/light.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/render_settings.h"
#include "platform/scenes/component.h"

namespace Pellix {

struct SkyboxSettings {
  Ref<Cubemap> SkyboxTexture;
  /// 0.5 leaves the colours of the sky unchanged.
  Color TintColor = {0.5F, 0.5F, 0.5F, 1};
  float Rotation = 0;  // Degrees.
  float Exposure = 1;
};

/// The scene's sun, which casts shadows. It only exists if `ShadowStrength` is above 0.
struct RealtimeLighting {
  float ShadowStrength = 0;
  Color LightColor;
  float LightIntensity = 1;
  Vector3 LightRotation;  // Euler angles in degrees.
  float ShadowBias = 0.05F;
  float ShadowNormalBias = 0;
  float ShadowDistance = 30;
  Platform::ShadowProjection ShadowProjection = Platform::ShadowProjection::CloseFit;
  /// Null unless the pack is applied and has this light.
  Ref<SceneObject> LightObject;
};

/// The lightmap of the renderer on the object `ObjectId`, which is below the object `OwnerId`.
struct RendererGIData {
  std::string ObjectId;
  /// Empty if `ObjectId` is enough to find the renderer.
  std::string OwnerId;
  LightmapPlace Place;
};

/// A light pack: all that lights a map, or the characters on a screen. It is a component of a
/// blueprint, and is used without copying the blueprint into the scene.
class SceneGIData final : public CopyableComponent<SceneGIData> {
 public:
  /// Makes light packs available to content.
  static void Register();
  /// Null unless the asset is a light pack.
  static Ref<SceneGIData> Of(const Ref<EngineObject>& asset);

  /// Null if the pack has no sky.
  const Ref<Cubemap>& GetSky() const {
    return SkyboxSettings.SkyboxTexture ? SkyboxSettings.SkyboxTexture : SkyBox;
  }

  /// The asset name of the map that the pack was made for; empty for any map.
  std::string LevelName;
  Pellix::SkyboxSettings SkyboxSettings;
  /// The sky of older packs, which have no `SkyboxTexture`.
  Ref<Cubemap> SkyBox;
  Fog FogSettings = {.Tint = {}, .End = 100};
  Pellix::RealtimeLighting RealtimeLighting;
  /// Reflected by polished surfaces in place of the sky.
  Ref<Cubemap> ReflectionCubemap;
  float ReflectionIntensity = 1;
  /// The reflection on characters; null to use `ReflectionCubemap`.
  Ref<Cubemap> CharReflection;
  float CharReflectionIntensity = 1;
  float SpecularModulation = 0;
  Ref<Asset> LightProbes;
  std::vector<Ref<Texture>> LightmapTextures;
  std::vector<RendererGIData> RendererData;
  Ref<Texture3D> ColorCorrectionLUT3D;
};

}  // namespace Pellix
