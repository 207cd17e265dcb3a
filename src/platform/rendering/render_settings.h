#pragma once

#include <array>
#include <vector>

#include "platform/rendering/material.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(FogMode, Linear, Exponential, ExponentialSquared);
enum class AmbientMode { Skybox, Flat };
enum class ReflectionMode { Skybox, Custom };

struct Fog {
  bool Enabled = false;
  FogMode Mode = FogMode::Linear;
  Color Tint = {0.5F, 0.5F, 0.5F, 1};
  // For linear fog, in world units from the camera.
  float Start = 0;
  float End = 300;
  /// For both kinds of exponential fog, per world unit.
  float Density = 0.01F;
};

struct LightmapEntry {
  /// The light that reaches each place, halved, so that it can be twice as bright as white.
  Ref<Texture> Colors;
  /// Always null; nothing uses it.
  Ref<Texture> Directions;
};

/// The surroundings of the scene, which light it. After changing `SkyMaterial` or `Ambient`, call
/// `UpdateEnvironment`.
struct RenderSettings {
  Fog SceneFog;
  /// Null for none.
  Ref<Material> SkyMaterial;
  AmbientMode Ambient = AmbientMode::Flat;
  ReflectionMode Reflection = ReflectionMode::Skybox;
  Ref<Texture> CustomReflection;
  int ReflectionResolution = 128;
  float ReflectionIntensity = 1;
  /// What meshes with bones reflect, such as characters; if null, the same as all other things.
  Ref<Texture> CharacterReflection;
  float CharacterReflectionIntensity = 1;
  // Have no effect, but content may set them. The ambient light replaces light probes.
  float LightmapSpecularModulation = 0;
  Ref<Asset> LightProbes;
  /// `Renderer::Lightmap` selects one by index.
  std::vector<LightmapEntry> Lightmaps;

  static RenderSettings& Get();

  /// Computes the ambient light from the sky. Without a sky, or if `Ambient` is `Flat`, the light
  /// is the same from all sides.
  void UpdateEnvironment();
  /// The light from above, from the sides and from below.
  const std::array<Color, 3>& GetAmbientLight() const { return ambient_light_; }
  /// What surfaces reflect; null for nothing. Meshes with bones prefer `CharacterReflection`.
  Ref<Texture> GetReflection() const;

 private:
  friend class Drawing;

  std::array<Color, 3> ambient_light_ = GetFlatLight();

  static std::array<Color, 3> GetFlatLight();
};

}  // namespace Pellix::inline Platform
