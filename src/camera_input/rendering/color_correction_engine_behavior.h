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

/// Replaces each colour of a camera's picture by its entry in a lookup table, a 3D texture.
class ColorCorrectionEngineBehavior final : public ImageEffect {
 public:
  ColorCorrectionEngineBehavior() = default;
  ColorCorrectionEngineBehavior(const ColorCorrectionEngineBehavior&) = delete;
  ColorCorrectionEngineBehavior& operator=(const ColorCorrectionEngineBehavior&) = delete;
  ~ColorCorrectionEngineBehavior() override;

  /// Adds this effect to the camera, or replaces the table of an existing one. Does nothing if the
  /// device doesn't support it.
  static void EnableColorCorrection(Camera& camera, const Ref<Texture3D>& lut);
  /// Creates the table from its slices, as image editors export them: side by side, with blue
  /// growing from slice to slice, red to the right and green downwards. Null if `slices` is null.
  static Ref<Texture3D> CreateLUT(const Ref<Texture2D>& slices);

  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target) override;

 private:
  /// Sets the table. Without a working shader, disables the effect with a warning.
  void Refresh(const Ref<Texture3D>& lut);

  Ref<Material> material_;
};

}  // namespace Pellix
