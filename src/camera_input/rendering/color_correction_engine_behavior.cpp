/*
 * Grades a camera's picture with a 3D lookup table. `CreateLUT` turns a flat strip of slices into
 * the table, `EnableColorCorrection` hands it to the camera's effect, and `OnRenderImage` then
 * draws the picture through the material that `Refresh` has set up.
 */
#include "camera_input/rendering/color_correction_engine_behavior.h"

#include "core/logging/debug.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/graphics_device.h"
#include "platform/rendering/material.h"
#include "platform/rendering/render_texture.h"

namespace Pellix {

ColorCorrectionEngineBehavior::~ColorCorrectionEngineBehavior() { Pellix::Destroy(material_); }

void ColorCorrectionEngineBehavior::EnableColorCorrection(Camera& camera,
                                                          const Ref<Texture3D>& lut) {
  const GraphicsDevice& device = GraphicsDevice::Get();
  if (!device.Supports3DTextures || !device.SupportsImageEffects) return;
  const Ref<SceneObject> object = camera.GetObject();
  // An effect that is already there is reused, since a second one would grade the picture twice.
  const auto present = object->Get<ColorCorrectionEngineBehavior>();
  (present ? present : object->Add<ColorCorrectionEngineBehavior>())->Refresh(lut);
}

Ref<Texture3D> ColorCorrectionEngineBehavior::CreateLUT(const Ref<Texture2D>& slices) {
  if (!slices) {
    Debug::LogError("Couldn't create 3D LUT for color correction");
    return nullptr;
  }
  // The height is the number of entries per colour channel: a strip of 1024 x 32 holds 32 slices
  // of 32 x 32.
  const int size = slices->GetHeight();
  if (slices->GetWidth() != size * size) {
    throw ArgumentException(
        Format("The given 2D texture {0} cannot be used as a 3D LUT. Size: {1} x {2}. The width of "
               "the source must be the square of the height",
               slices->GetName(), slices->GetWidth(), size));
  }
  std::vector<Color32> colors;
  for (int blue = 0; blue < size; blue++) {
    for (int green = 0; green < size; green++) {
      for (int red = 0; red < size; red++) {
        // Red varies fastest and blue slowest, the order in which the 3D texture takes its texels.
        // Rows count from the bottom, so with a size of 32, green 0 is read from row 31.
        colors.push_back(slices->GetPixel(blue * size + red, size - 1 - green));
      }
    }
  }
  const auto lut = CreateAsset<Texture3D>(slices->GetName(), size);
  // Otherwise filtering at the edges could blend the darkest entries with the brightest.
  lut->SetWrapMode(WrapMode::Clamp);
  lut->SetPixels(colors);
  lut->Apply();
  return lut;
}

void ColorCorrectionEngineBehavior::Refresh(const Ref<Texture3D>& lut) {
  const Ref<Shader> shader = Shader::Find("Pellix/Image Effects/ColorCorrection3DLut");
  // Decided anew at each call, so a later call can enable the effect again.
  SetEnabled(shader && shader->IsSupported());
  if (!IsEnabled()) {
    return Debug::LogWarning(shader ? "Color grading shader is not supported"
                                    : "Color grading shader was not found.");
  }
  if (!material_) material_ = CreateAsset<Material>(shader);
  // Black and white must map to the centres of the outermost texels.
  const auto size = static_cast<float>(lut->GetWidth());
  // With 32 entries, the scale is 31/32 and the offset 1/64, so 0 maps to 1/64 and 1 to 63/64.
  material_->SetFloat(Shader::GetPropertyId("_Scale"), (size - 1) / size);
  material_->SetFloat(Shader::GetPropertyId("_Offset"), 1 / (2 * size));
  material_->SetTexture(Shader::GetPropertyId("_LutTex"), lut);
}

void ColorCorrectionEngineBehavior::OnRenderImage(const Ref<RenderTexture>& source,
                                                  const Ref<RenderTexture>& target) {
  Draw(source, target, material_);
}

}  // namespace Pellix
