/*
 * Gives OpenGL objects owners that can be moved but not copied. The constructor makes the object
 * through its kind and the destructor deletes it, so the context must be current at both times.
 * The name 0 means that nothing is owned.
 */
#pragma once

#include <epoxy/gl.h>

#include <utility>

namespace Pellix::inline Platform {

/// Owns an OpenGL object, which `Kind` makes and deletes.
template <class Kind>
class GlObject {
 public:
  template <class... Arguments>
  explicit GlObject(Arguments... arguments) : name_(Kind::Make(arguments...)) {}
  // Leaves 0 behind, so that only the new owner deletes the object.
  GlObject(GlObject&& other) noexcept : name_(std::exchange(other.name_, 0)) {}
  GlObject& operator=(GlObject&& other) noexcept {
    // The old object passes to `other` and lives until that is destroyed.
    std::swap(name_, other.name_);
    return *this;
  }
  ~GlObject() {
    if (name_) Kind::Delete(name_);
  }

  // Lends the name to OpenGL calls; ownership stays here.
  operator GLuint() const { return name_; }

 private:
  GLuint name_;
};

// `Many` completes the names of the OpenGL functions: `Buffers` gives glGenBuffers and
// glDeleteBuffers. The last line lacks its semicolon, which the use supplies.
#define PELLIX_GL_OBJECT(Name, Many)                              \
  struct Name##Kind {                                             \
    static GLuint Make() {                                        \
      GLuint name = 0;                                            \
      glGen##Many(1, &name);                                      \
      return name;                                                \
    }                                                             \
    static void Delete(GLuint name) { glDelete##Many(1, &name); } \
  };                                                              \
  using Name = GlObject<Name##Kind>

PELLIX_GL_OBJECT(GlBuffer, Buffers);
PELLIX_GL_OBJECT(GlVertexArray, VertexArrays);
PELLIX_GL_OBJECT(GlTexture, Textures);
PELLIX_GL_OBJECT(GlRenderbuffer, Renderbuffers);
PELLIX_GL_OBJECT(GlFramebuffer, Framebuffers);
#undef PELLIX_GL_OBJECT

struct GlStageKind {
  static GLuint Make(GLenum stage) { return glCreateShader(stage); }
  static void Delete(GLuint name) { glDeleteShader(name); }
};
using GlStage = GlObject<GlStageKind>;

struct GlProgramKind {
  static GLuint Make() { return glCreateProgram(); }
  static void Delete(GLuint name) { glDeleteProgram(name); }
};
using GlProgramName = GlObject<GlProgramKind>;

}  // namespace Pellix::inline Platform
