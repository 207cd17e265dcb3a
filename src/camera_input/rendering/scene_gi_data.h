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
  /// One half leaves the sky as it is.
  Color TintColor = {0.5F, 0.5F, 0.5F, 1};
  float Rotation = 0;  // Degrees.
  float Exposure = 1;
};

/// The one light that throws shadows. Without their strength there is no light at all.
struct RealtimeLighting {
  float ShadowStrength = 0;
  Color LightColor;
  float LightIntensity = 1;
  Vector3 LightRotation;  // Euler angles in degrees.
  float ShadowBias = 0.05F;
  float ShadowNormalBias = 0;
  float ShadowDistance = 30;
  Platform::ShadowProjection ShadowProjection = Platform::ShadowProjection::CloseFit;
  /// While the pack is applied.
  Ref<SceneObject> LightObject;
};

/// Where the renderer of this name, below the object of that name, finds its light in the
/// lightmaps.
struct RendererGIData {
  std::string ObjectId;
  /// Empty for the renderer's own object.
  std::string OwnerId;
  LightmapPlace Place;
};

/// A light pack: all that lights a map or the figures on a screen. In a bundle it is the component
/// of a blueprint, which is read and never copied into the scene.
class SceneGIData final : public CopyableComponent<SceneGIData> {
 public:
  /// Lets content have light packs.
  static void Register();
  /// Null unless the asset is a light pack.
  static Ref<SceneGIData> Of(const Ref<EngineObject>& asset);

  /// Null for no sky.
  const Ref<Cubemap>& GetSky() const {
    return SkyboxSettings.SkyboxTexture ? SkyboxSettings.SkyboxTexture : SkyBox;
  }

  /// The asset name of the map that it was made for; empty for any.
  std::string LevelName;
  Pellix::SkyboxSettings SkyboxSettings;
  /// Older packs have their sky here.
  Ref<Cubemap> SkyBox;
  Fog FogSettings = {.Tint = {}, .End = 100};
  Pellix::RealtimeLighting RealtimeLighting;
  /// Reflected by polished surfaces in place of the sky.
  Ref<Cubemap> ReflectionCubemap;
  float ReflectionIntensity = 1;
  /// For figures; null for that of the scene.
  Ref<Cubemap> CharReflection;
  float CharReflectionIntensity = 1;
  float SpecularModulation = 0;
  Ref<Asset> LightProbes;
  std::vector<Ref<Texture>> LightmapTextures;
  std::vector<RendererGIData> RendererData;
  Ref<Texture3D> ColorCorrectionLUT3D;
};

}  // namespace Pellix
