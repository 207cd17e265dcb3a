/*
 * Looks up a material's properties. Unset numbers and colours come from the shader's defaults at
 * each call, so they follow a change of shader.
 */
#include "platform/rendering/material.h"

namespace Pellix::inline Platform {

static Color GetDefault(const Ref<Shader>& shader, int id) {
  const ShaderProperty* property = shader ? shader->FindProperty(id) : nullptr;
  return property ? property->Default : Color{0, 0, 0, 0};
}

float Material::GetFloat(int id) const {
  const float* value = values_.Find<float>(id);
  // A number's default is kept in the red part of the property's colour.
  return value ? *value : GetDefault(shader_, id).R;
}

Color Material::GetColor(int id) const {
  const Color* value = values_.Find<Color>(id);
  return value ? *value : GetDefault(shader_, id);
}

Ref<Texture> Material::GetTexture(int id) const {
  const Ref<Texture>* value = values_.Find<Ref<Texture>>(id);
  return value ? *value : nullptr;
}

}  // namespace Pellix::inline Platform
