#pragma once

#include <vector>

#include "platform/rendering/gl/gl_object.h"
#include "platform/rendering/mesh.h"

namespace Pellix::inline Platform {

/// A mesh in the graphics memory.
class GlMesh final : public DeviceCopy {
 public:
  /// Replaces the contents. Unsound sub-meshes become empty, with a line on the console.
  void Upload(const Mesh& mesh);

  /// Draws the sub-mesh `count` times; shaders tell the instances apart.
  void Draw(int sub_mesh, int count) const;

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
