/*
 * Turns a bundle's description of a material into a real one. The shader is found first, because
 * it decides which properties exist and how their texts are read.
 */
#include "platform/rendering/material_source.h"

#include "platform/rendering/drawing.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

/// False if the text is not a value of the property's type.
static bool Set(Material& material, const ShaderProperty& property, const SettingValue& text) {
  // The type of `value` selects what the text is read as. The setter runs only after a successful
  // read, so a bad text leaves the shader's default in effect.
  const auto set = [&](auto value, auto method) {
    if (!text.Read(value)) return false;
    (material.*method)(property.Id, value);
    return true;
  };
  switch (property.Kind) {
    case PropertyKind::Float:
      return set(0.0F, &Material::SetFloat);
    case PropertyKind::Color:
      return set(Color(), &Material::SetColor);
    case PropertyKind::Texture:
      return set(Ref<Texture>(), &Material::SetTexture);
  }
  return false;
}

std::unique_ptr<Material> MaterialSource::Build(std::string_view name,
                                                const AssetFinder& find_asset) const {
  auto material = std::make_unique<Material>(Shader::Find(ShaderName), name);
  if (!material->GetShader()) {
    // Processes that don't draw need no shaders.
    if (Drawing::GetBackEnd()) {
      Console::Write(ConsoleType::Warning, std::string(name) + " lacks the shader " + ShaderName);
    }
    // The listed properties are not carried over, since their types are unknown without a shader.
    return material;
  }
  for (const Property& property : Properties) {
    const ShaderProperty* known =
        material->GetShader()->FindProperty(Shader::GetPropertyId(property.Name));
    // `known` is tested first, so an unknown property goes straight to the warning.
    if (known && Set(*material, *known, {property.Value, find_asset})) continue;
    Console::Write(ConsoleType::Warning, std::string(name) + ": " + ShaderName + " cannot have \"" +
                                             property.Value + "\" as " + property.Name);
  }
  return material;
}

}  // namespace Pellix::inline Platform
