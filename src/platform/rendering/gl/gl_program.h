#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/gl/gl_object.h"
#include "platform/rendering/shader.h"

namespace Pellix::inline Platform {

/// What every program is handed by the back end itself.
struct GlBinding {
  enum Block { View, Instances };
  enum Unit { ShadowMap, Lightmap, Reflection, FirstOfMaterial };
};

/// A pass of a shader, ready to run.
class GlProgram {
 public:
  struct Uniform {
    const ShaderProperty* Property;  // Lent by the shader.
    GLint Location;
    int Unit;  // Of textures.
  };

  /// `common` is put before both parts. Throws `ShaderError` with the compiler's own words.
  GlProgram(const ShaderSource& source, const ShaderSource::Pass& pass, std::string_view common);

  void Use() const { glUseProgram(name_); }
  /// Those that the code reads.
  const std::vector<Uniform>& GetUniforms() const { return uniforms_; }
  /// "Surface" in `common.glsl`; -1 if it is not read.
  GLint GetSurfaceLocation() const { return surface_; }

 private:
  void Compile(GLenum stage, const std::string& code) const;
  void FindUniforms(const ShaderSource& source);

  GlProgramName name_;
  std::vector<Uniform> uniforms_;
  GLint surface_ = -1;
};

}  // namespace Pellix::inline Platform
