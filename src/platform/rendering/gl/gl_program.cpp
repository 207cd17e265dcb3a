#include "platform/rendering/gl/gl_program.h"

#include "platform/rendering/shader_parser.h"

namespace Pellix::inline Platform {

namespace {

/// The declarations that a shader's file leaves to its list of properties.
std::string Declare(const std::vector<ShaderProperty>& properties) {
  std::string code;
  for (const ShaderProperty& property : properties) {
    const char* type = "";
    switch (property.Kind) {
      case PropertyKind::Float:
        type = "float";
        break;
      case PropertyKind::Color:
        type = "vec4";
        break;
      case PropertyKind::Texture2D:
        type = "sampler2D";
        break;
      case PropertyKind::Texture3D:
        type = "highp sampler3D";
        break;
      case PropertyKind::Cubemap:
        type = "samplerCube";
        break;
    }
    code += std::string("uniform ") + type + " " + property.Name + ";\n";
  }
  return code;
}

std::string GetLog(GLuint name, auto&& get_value, auto&& get_log) {
  GLint length = 0;
  get_value(name, GL_INFO_LOG_LENGTH, &length);
  std::string log(static_cast<size_t>(std::max(length, 1)), '\0');
  get_log(name, length, nullptr, log.data());
  return log.c_str();
}

}  // namespace

GlProgram::GlProgram(const ShaderSource& source, const ShaderSource::Pass& pass,
                     std::string_view common) {
  const std::string version =
      epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\n";
  // Messages count the lines of the part itself.
  const std::string middle = std::string(common) + Declare(source.Properties) + "#line 1\n";
  Compile(GL_VERTEX_SHADER, version + "#define VERTEX\n" + middle + pass.Vertex);
  Compile(GL_FRAGMENT_SHADER, version + middle + pass.Fragment);
  glLinkProgram(name_);
  GLint is_linked = 0;
  glGetProgramiv(name_, GL_LINK_STATUS, &is_linked);
  if (!is_linked) throw ShaderError(GetLog(name_, glGetProgramiv, glGetProgramInfoLog));
  FindUniforms(source);
}

void GlProgram::Compile(GLenum stage, const std::string& code) const {
  const GLuint shader = glCreateShader(stage);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint is_compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &is_compiled);
  const std::string log = is_compiled ? "" : GetLog(shader, glGetShaderiv, glGetShaderInfoLog);
  glAttachShader(name_, shader);
  glDeleteShader(shader);  // The program keeps it.
  if (!is_compiled) {
    throw ShaderError((stage == GL_VERTEX_SHADER ? "[vertex] " : "[fragment] ") + log);
  }
}

void GlProgram::FindUniforms(const ShaderSource& source) {
  Use();
  const auto bind_block = [&](const char* name, GLuint binding) {
    const GLuint index = glGetUniformBlockIndex(name_, name);
    if (index != GL_INVALID_INDEX) glUniformBlockBinding(name_, index, binding);
  };
  bind_block("View", GlBinding::View);
  bind_block("Instances", GlBinding::Instances);
  const auto set_unit = [&](const char* name, int unit) {
    glUniform1i(glGetUniformLocation(name_, name), unit);
  };
  set_unit("ShadowMap", GlBinding::ShadowMap);
  set_unit("Lightmap", GlBinding::Lightmap);
  set_unit("Reflection", GlBinding::Reflection);
  surface_ = glGetUniformLocation(name_, "Surface");
  int unit = GlBinding::FirstOfMaterial;
  for (const ShaderProperty& property : source.Properties) {
    const GLint location = glGetUniformLocation(name_, property.Name.c_str());
    if (location < 0) continue;
    const bool is_value =
        property.Kind == PropertyKind::Float || property.Kind == PropertyKind::Color;
    if (!is_value) glUniform1i(location, unit);
    uniforms_.push_back({&property, location, is_value ? -1 : unit++});
  }
}

}  // namespace Pellix::inline Platform
