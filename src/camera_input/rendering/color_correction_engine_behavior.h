#pragma once

#include "platform/rendering/image_effect.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

inline namespace Platform {
class Camera;
class Material;
class Texture2D;
class Texture3D;
}  // namespace Platform

/// Replaces each colour of its camera's picture by the one that a cube of colours holds in its
/// place.
class ColorCorrectionEngineBehavior final : public ImageEffect {
 public:
  ~ColorCorrectionEngineBehavior() override;

  /// Adds this effect to the camera, or replaces the cube of the present one. Nothing happens where
  /// the device can't draw it.
  static void EnableColorCorrection(Camera& camera, const Ref<Texture3D>& lut);
  /// The cube whose slices a picture shows, as image editors export it: side by side, without blue
  /// on the left, and without green at the top. Null without a picture.
  static Ref<Texture3D> CreateLUT(const Ref<Texture2D>& slices);

  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target) override;

 private:
  /// Switches the effect off, with a warning, if there is no shader for it.
  void Refresh(const Ref<Texture3D>& lut);

  Ref<Material> material_;
};

}  // namespace Pellix
