#pragma once

#include "platform/rendering/image_effect.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {

inline namespace Platform {
class Camera;
class Material;
class Texture3D;
}  // namespace Platform

/// Replaces each colour of its camera's picture by the one that a cube of colours holds in its
/// place.
class ColorCorrectionEngineBehavior final : public ImageEffect {
 public:
  ~ColorCorrectionEngineBehavior() override;

  /// Gives the camera this effect, or its present one this cube. Nothing happens where the device
  /// can't draw it.
  static void EnableColorCorrection(Camera& camera, const Ref<Texture3D>& lut);

  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target) override;

 private:
  /// Switches the effect off, with a warning, if there is no shader for it.
  void Refresh(const Ref<Texture3D>& lut);

  Ref<Material> material_;
};

}  // namespace Pellix
