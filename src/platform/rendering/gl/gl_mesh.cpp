#include "platform/rendering/gl/gl_mesh.h"

#include "platform/console.h"

namespace Pellix::inline Platform {

namespace {

/// The inputs of all shaders, in the order of their locations in `common.glsl`.
struct Vertex {
  Vector3 Position;
  Vector3 Normal;
  Vector2 Coordinate;
  Vector2 LightmapCoordinate;
  Color32 Tint;
};

void DescribeVertex() {
  struct Input {
    GLint Size;
    GLenum Type;
    size_t Offset;
  };
  constexpr Input kInputs[] = {{3, GL_FLOAT, offsetof(Vertex, Position)},
                               {3, GL_FLOAT, offsetof(Vertex, Normal)},
                               {2, GL_FLOAT, offsetof(Vertex, Coordinate)},
                               {2, GL_FLOAT, offsetof(Vertex, LightmapCoordinate)},
                               {4, GL_UNSIGNED_BYTE, offsetof(Vertex, Tint)}};
  for (GLuint i = 0; i < std::size(kInputs); i++) {
    const Input& input = kInputs[i];
    glEnableVertexAttribArray(i);
    glVertexAttribPointer(i, input.Size, input.Type, input.Type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                          reinterpret_cast<const void*>(input.Offset));
  }
}

template <class T>
T GetOr(const std::vector<T>& list, size_t i, const T& missing) {
  return i < list.size() ? list[i] : missing;
}

}  // namespace

void GlMesh::Upload(const Mesh& mesh) {
  // Kept for their memory: some meshes change in every frame.
  static std::vector<Vertex> vertices;
  static std::vector<int32_t> indices;
  vertices.clear();
  for (size_t i = 0; i < mesh.GetVertices().size(); i++) {
    const Vector2 coordinate = GetOr(mesh.GetTextureCoordinates(), i, {});
    vertices.push_back({mesh.GetVertices()[i], GetOr(mesh.GetNormals(), i, {}), coordinate,
                        GetOr(mesh.GetLightmapCoordinates(), i, coordinate),
                        GetOr(mesh.GetColors(), i, {})});
  }
  indices.clear();
  parts_.clear();
  for (int i = 0; i < mesh.GetSubMeshCount(); i++) {
    std::span<const int32_t> triangles = mesh.GetTriangles(i);
    if (!mesh.IsSound(i)) {
      Console::Write(ConsoleType::Warning,
                     "The mesh " + mesh.GetName() + " has triangles without vertices");
      triangles = {};
    }
    parts_.push_back({indices.size(), static_cast<GLsizei>(triangles.size())});
    indices.insert(indices.end(), triangles.begin(), triangles.end());
  }

  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)),
               vertices.data(), GL_DYNAMIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(int32_t)),
               indices.data(), GL_DYNAMIC_DRAW);
  DescribeVertex();
}

void GlMesh::Draw(int sub_mesh, int count) const {
  const Part& part = parts_.at(static_cast<size_t>(sub_mesh));
  if (part.IndexCount == 0) return;
  glBindVertexArray(layout_);
  glDrawElementsInstanced(GL_TRIANGLES, part.IndexCount, GL_UNSIGNED_INT,
                          reinterpret_cast<const void*>(part.FirstIndex * sizeof(int32_t)), count);
}

}  // namespace Pellix::inline Platform
