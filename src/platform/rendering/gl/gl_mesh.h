#pragma once

#include <vector>

#include "platform/rendering/gl/gl_object.h"
#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// An instance's attributes, laid out as in `common.glsl`: a matrix by rows, and the draw item's
/// `Extra`.
struct GlPlace {
  Vector4 Rows[3];
  Vector4 Extra;
  /// The index of the mesh's first bone among those of all items; -1 without bones.
  float FirstBone;
};

/// A mesh in the graphics memory.
class GlMesh final : public DeviceCopy {
 public:
  GlMesh();

  /// Replaces the contents. Sub-meshes with invalid indices become empty, which is logged.
  void Upload(const Mesh& mesh);

  /// Draws `count` instances, whose `GlPlace`s begin at byte `offset` of the buffer `places`.
  void Draw(int sub_mesh, GLuint places, size_t offset, int count) const;

 private:
  struct Part {
    size_t FirstIndex;
    GLsizei IndexCount;
  };

  GlVertexArray layout_;
  GlBuffer vertices_;
  GlBuffer indices_;
  std::vector<Part> parts_;
};

}  // namespace Pellix::inline Platform
