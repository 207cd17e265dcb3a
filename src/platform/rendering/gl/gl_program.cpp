/*
 * Compiles the passes of shaders and links each with the shared vertex stage. The common text is
 * compiled once as that stage, with VERTEX defined, and again at the head of each fragment stage,
 * followed by uniforms declared from the shader's properties. After linking, the back end's own
 * inputs get their fixed bindings, then the properties their locations and texture units. A
 * failure to compile or link is thrown with the driver's log.
 */
#include "platform/rendering/gl/gl_program.h"

#include "platform/rendering/shader_parser.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

namespace {

std::string GetLog(GLuint name, auto&& get_value, auto&& get_log) {
  GLint length = 0;
  get_value(name, GL_INFO_LOG_LENGTH, &length);
  // One character more than reported, so that even an empty log leaves room for the final null.
  std::string log(static_cast<size_t>(length) + 1, '\0');
  get_log(name, length + 1, nullptr, log.data());
  return log.c_str();
}

void Compile(GLuint stage, std::string_view settings, const std::string& code) {
  // The version must come before all other code, so it is added here and not by callers. ES has no
  // default precision for floats in fragment shaders.
  std::string text =
      epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\n";
  (text += settings) += code;
  const char* start = text.c_str();
  glShaderSource(stage, 1, &start, nullptr);
  glCompileShader(stage);
  GLint is_compiled = 0;
  glGetShaderiv(stage, GL_COMPILE_STATUS, &is_compiled);
  if (!is_compiled) throw ShaderError(GetLog(stage, glGetShaderiv, glGetShaderInfoLog));
}

const char* GetTypeName(const ShaderProperty& property) {
  if (property.Kind == PropertyKind::Float) return "float";
  if (property.Kind == PropertyKind::Color) return "vec4";
  // ES has no default precision for 3D samplers either, so theirs is spelled out.
  return property.Shape == TextureShape::Flat     ? "sampler2D"
         : property.Shape == TextureShape::Volume ? "highp sampler3D"
                                                  : "samplerCube";
}

}  // namespace

GlCommonCode::GlCommonCode(std::string text)
    : text_(std::move(text)), vertex_stage_(GL_VERTEX_SHADER) {
  Compile(vertex_stage_, "#define VERTEX\n", text_);
}

GlProgram::GlProgram(const GlCommonCode& common, const std::vector<ShaderProperty>& properties,
                     const std::string& code) {
  std::string declarations;
  for (const ShaderProperty& property : properties) {
    declarations += std::string("uniform ") + GetTypeName(property) + " " + property.Name + ";\n";
  }
  // Deleted when the constructor ends, but OpenGL keeps an attached stage as long as the program
  // needs it.
  const GlStage fragment_stage(GL_FRAGMENT_SHADER);
  // Compiler errors count lines from "[pass]".
  Compile(fragment_stage, Format("#define LOD {0}\n", Shader::GetMaximumLod()),
          common.GetText() + declarations + "#line 1\n" + code);
  glAttachShader(name_, common.GetVertexStage());
  glAttachShader(name_, fragment_stage);
  glLinkProgram(name_);
  GLint is_linked = 0;
  glGetProgramiv(name_, GL_LINK_STATUS, &is_linked);
  if (!is_linked) throw ShaderError(GetLog(name_, glGetProgramiv, glGetProgramInfoLog));
  BindCommonInputs();
  FindUniforms(properties);
}

void GlProgram::BindCommonInputs() {
  // glUniform1i writes to the program in use, here and in `FindUniforms`.
  Use();
  glUniformBlockBinding(name_, glGetUniformBlockIndex(name_, "View"), GlBinding::View);
  const auto set_unit = [&](const char* name, int unit) {
    // A sampler that the code doesn't read has location -1, which OpenGL ignores.
    glUniform1i(glGetUniformLocation(name_, name), unit);
  };
  set_unit("ShadowMap", GlBinding::ShadowMap);
  set_unit("Lightmap", GlBinding::Lightmap);
  set_unit("Reflection", GlBinding::Reflection);
  set_unit("Bones", GlBinding::Bones);
  surface_ = glGetUniformLocation(name_, "Surface");
}

void GlProgram::FindUniforms(const std::vector<ShaderProperty>& properties) {
  int unit = GlBinding::FirstOfMaterial;
  for (const ShaderProperty& property : properties) {
    const GLint location = glGetUniformLocation(name_, property.Name.c_str());
    // The linker drops unread uniforms. Skipping them here also saves their texture units.
    if (location < 0) continue;
    const bool is_texture = property.Kind == PropertyKind::Texture;
    if (is_texture) glUniform1i(location, unit);
    // Points into the caller's list, which must outlive the program unchanged. Units count up from
    // `FirstOfMaterial`, which is 4: with a texture, a color and another texture, they are 4, -1
    // and 5.
    uniforms_.push_back({&property, location, is_texture ? unit++ : -1});
  }
}

}  // namespace Pellix::inline Platform
