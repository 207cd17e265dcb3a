#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/gl/gl_object.h"
#include "platform/rendering/shader.h"

namespace Pellix::inline Platform {

/// The bindings that the back end itself sets for every program.
struct GlBinding {
  enum Block { View };
  enum Unit { ShadowMap, Lightmap, Reflection, Bones, FirstOfMaterial };
};

/// The code that all shaders share, with its compiled vertex shader.
class GlCommonCode {
 public:
  /// Throws `ShaderError` with the compiler's message.
  explicit GlCommonCode(std::string text);

  const std::string& GetText() const { return text_; }
  GLuint GetVertexStage() const { return vertex_stage_; }

 private:
  std::string text_;
  GlStage vertex_stage_;
};

/// A compiled pass of a shader.
class GlProgram {
 public:
  struct Uniform {
    const ShaderProperty* Property;  // Owned by the shader.
    GLint Location;
    int Unit;  // The texture's unit; -1 for other values.
  };

  /// Throws `ShaderError` with the compiler's or linker's message.
  GlProgram(const GlCommonCode& common, const std::vector<ShaderProperty>& properties,
            const std::string& code);

  void Use() const { glUseProgram(name_); }
  /// The properties that the code reads.
  const std::vector<Uniform>& GetUniforms() const { return uniforms_; }
  /// Of the uniform "Surface" in `common.glsl`; -1 if the code doesn't read it.
  GLint GetSurfaceLocation() const { return surface_; }

 private:
  void BindCommonInputs();
  void FindUniforms(const std::vector<ShaderProperty>& properties);

  GlProgramName name_;
  std::vector<Uniform> uniforms_;
  GLint surface_ = -1;
};

}  // namespace Pellix::inline Platform
