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
  const auto present = object->Get<ColorCorrectionEngineBehavior>();
  (present ? present : object->Add<ColorCorrectionEngineBehavior>())->Refresh(lut);
}

void ColorCorrectionEngineBehavior::Refresh(const Ref<Texture3D>& lut) {
  const Ref<Shader> shader = Shader::Find("Pellix/Image Effects/ColorCorrection3DLut");
  SetEnabled(shader && shader->IsSupported());
  if (!IsEnabled()) {
    return Debug::LogWarning(shader ? "Color grading shader is not supported"
                                    : "Color grading shader was not found.");
  }
  if (!material_) material_ = CreateAsset<Material>(shader);
  // Black and white fall on the middles of the outermost texels.
  const auto size = static_cast<float>(lut->GetWidth());
  material_->SetFloat(Shader::GetPropertyId("_Scale"), (size - 1) / size);
  material_->SetFloat(Shader::GetPropertyId("_Offset"), 1 / (2 * size));
  material_->SetTexture(Shader::GetPropertyId("_LutTex"), lut);
}

void ColorCorrectionEngineBehavior::OnRenderImage(const Ref<RenderTexture>& source,
                                                  const Ref<RenderTexture>& target) {
  Draw(source, target, material_);
}

}  // namespace Pellix
