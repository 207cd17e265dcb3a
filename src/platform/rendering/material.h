#pragma once

#include "platform/rendering/shader.h"

namespace Pellix::inline Platform {

/// How a surface looks: a shader, and what its properties are set to.
class Material final : public GraphicsAsset {
 public:
  /// Without a shader the material keeps its values and shows a stand-in.
  explicit Material(const Ref<Shader>& shader, std::string_view name = "")
      : GraphicsAsset(name), shader_(shader) {}
  Material(const Material&) = default;

  const Ref<Shader>& GetShader() const { return shader_; }
  void SetShader(const Ref<Shader>& shader) { shader_ = shader; }

  /// Whether the shader has the property.
  bool HasProperty(int id) const { return shader_ && shader_->FindProperty(id); }

  // These getters return the value that was set, else the shader's default, or 0 if the shader
  // lacks the property. A texture that wasn't set is null.
  float GetFloat(int id) const;
  Color GetColor(int id) const;
  Ref<Texture> GetTexture(int id) const;
  void SetFloat(int id, float value) { values_.Set(id, value); }
  void SetColor(int id, const Color& value) { values_.Set(id, value); }
  void SetTexture(int id, const Ref<Texture>& value) { values_.Set(id, value); }

  const PropertyValues& GetValues() const { return values_; }

 private:
  Ref<Shader> shader_;
  PropertyValues values_;
};

}  // namespace Pellix::inline Platform
