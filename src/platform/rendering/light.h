#pragma once

#include "platform/math/vector.h"
#include "platform/scenes/behaviour.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

/// Lights shine on everything from one side, along the forward axis of their object.
enum class LightType { Directional };
PELLIX_ENUM(LightShadows, None, Hard);
/// Whether shadows keep still while the camera moves, or are as sharp as they can be.
PELLIX_ENUM(ShadowProjection, StableFit, CloseFit);

/// The sun of the scene. If several are enabled, only the brightest one shines.
class Light final : public CopyableComponent<Light, Behaviour> {
 public:
  LightType GetType() const { return type_; }
  void SetType(LightType type) { type_ = type; }
  const Color& GetColor() const { return color_; }
  void SetColor(const Color& color) { color_ = color; }
  float GetIntensity() const { return intensity_; }
  void SetIntensity(float intensity) { intensity_ = intensity; }

  LightShadows GetShadows() const { return shadows_; }
  void SetShadows(LightShadows shadows) { shadows_ = shadows; }
  /// How much of the light a shadow takes away, 0 to 1.
  float GetShadowStrength() const { return shadow_strength_; }
  void SetShadowStrength(float strength) { shadow_strength_ = strength; }
  // World units by which a surface must lie behind another to be in its shadow, along the light and
  // along the surface's normal. Too little shows as stripes, too much as gaps.
  float GetShadowBias() const { return shadow_bias_; }
  void SetShadowBias(float bias) { shadow_bias_ = bias; }
  float GetShadowNormalBias() const { return shadow_normal_bias_; }
  void SetShadowNormalBias(float bias) { shadow_normal_bias_ = bias; }
  /// World units from the camera within which there are shadows. Less makes them sharper.
  float GetShadowDistance() const { return shadow_distance_; }
  void SetShadowDistance(float distance) { shadow_distance_ = distance; }
  ShadowProjection GetShadowProjection() const { return shadow_projection_; }
  void SetShadowProjection(ShadowProjection projection) { shadow_projection_ = projection; }

  /// The brightest enabled light; null if there is none.
  static const Light* GetSun();

 private:
  void OnEnable() override;
  void OnDisable() override;

  LightType type_ = LightType::Directional;
  Color color_ = {1, 1, 1, 1};
  float intensity_ = 1;
  LightShadows shadows_ = LightShadows::None;
  float shadow_strength_ = 1;
  float shadow_bias_ = 0.05F;
  float shadow_normal_bias_ = 0.02F;
  float shadow_distance_ = 40;
  ShadowProjection shadow_projection_ = ShadowProjection::CloseFit;
};

}  // namespace Pellix::inline Platform
