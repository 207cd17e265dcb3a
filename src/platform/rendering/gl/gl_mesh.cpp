/*
 * Keeps a mesh in graphics memory and draws its sub-meshes by instancing. An upload interleaves
 * the mesh's separate lists into one vertex buffer and joins the triangles of its sub-meshes in
 * one index buffer, noting the range of each. The vertex inputs are set once per upload, but the
 * instance inputs at each draw, as they come from the caller's buffer at varying offsets. Both
 * come from one table, whose order must match the locations in the shaders.
 */
#include "platform/rendering/gl/gl_mesh.h"

#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

/// A vertex, with its attributes in the order of their locations in `common.glsl`.
struct Vertex {
  Vector3 Position;
  Vector3 Normal;
  Vector2 Coordinate;
  Vector2 LightmapCoordinate;
  Color32 Tint;
  BoneWeights Skin;
};

struct Input {
  GLint Size;
  GLenum Type;
  size_t Offset;
  bool IsNormalized = false;  // Bytes from 0 to 255 mean 0 to 1.
};

// The first seven are attributes of vertices, the others of instances.
constexpr Input kInputs[] = {{3, GL_FLOAT, offsetof(Vertex, Position)},
                             {3, GL_FLOAT, offsetof(Vertex, Normal)},
                             {2, GL_FLOAT, offsetof(Vertex, Coordinate)},
                             {2, GL_FLOAT, offsetof(Vertex, LightmapCoordinate)},
                             {4, GL_UNSIGNED_BYTE, offsetof(Vertex, Tint), true},
                             {4, GL_UNSIGNED_BYTE, offsetof(Vertex, Skin.Bones)},
                             {4, GL_UNSIGNED_BYTE, offsetof(Vertex, Skin.Weights), true},
                             {4, GL_FLOAT, offsetof(GlPlace, Rows[0])},
                             {4, GL_FLOAT, offsetof(GlPlace, Rows[1])},
                             {4, GL_FLOAT, offsetof(GlPlace, Rows[2])},
                             {4, GL_FLOAT, offsetof(GlPlace, Extra)},
                             {1, GL_FLOAT, offsetof(GlPlace, FirstBone)}};
// The index in `kInputs` where the instance attributes begin; a new vertex attribute must shift
// it.
constexpr GLuint kFirstOfPlace = 7;

/// OpenGL wants offsets in the bound buffer as pointers.
const void* ToPointer(size_t offset) {
  return reinterpret_cast<const void*>(offset);  // NOLINT(performance-no-int-to-ptr)
}

/// Sets the bound buffer as the source of inputs `first` to `last` - 1. `size`: bytes per entry.
void SetInputs(GLuint first, GLuint last, size_t size, size_t offset) {
  for (GLuint i = first; i < last; i++) {
    const Input& input = kInputs[i];
    // The shader gets floats in any case: a bone index of 5 arrives as 5.0, a normalized weight of
    // 255 as 1.0.
    glVertexAttribPointer(i, input.Size, input.Type, input.IsNormalized, static_cast<GLsizei>(size),
                          ToPointer(offset + input.Offset));
  }
}

template <class T>
T GetOr(const std::vector<T>& list, size_t i, const T& missing) {
  // Lists may be shorter than the vertices, or empty. The result is a copy, since `missing` may be
  // a temporary.
  return i < list.size() ? list[i] : missing;
}

}  // namespace

GlMesh::GlMesh() {
  // The switches and divisors below are stored in the bound vertex array, so it must come first.
  glBindVertexArray(layout_);
  for (GLuint i = 0; i < std::size(kInputs); i++) {
    glEnableVertexAttribArray(i);
    glVertexAttribDivisor(i, i < kFirstOfPlace ? 0 : 1);
  }
}

void GlMesh::Upload(const Mesh& mesh) {
  // Kept for their memory: some meshes change in every frame.
  static std::vector<Vertex> vertices;
  // Shared by all meshes, so two uploads must not run at once.
  static std::vector<int32_t> indices;
  vertices.clear();
  for (size_t i = 0; i < mesh.GetVertices().size(); i++) {
    // Also stands in for a missing lightmap coordinate.
    const Vector2 coordinate = GetOr(mesh.GetTextureCoordinates(), i, {});
    vertices.push_back({mesh.GetVertices()[i], GetOr(mesh.GetNormals(), i, {}), coordinate,
                        GetOr(mesh.GetLightmapCoordinates(), i, coordinate),
                        GetOr(mesh.GetColors(), i, {}), GetOr(mesh.GetBoneWeights(), i, {})});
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
    // Added even if empty, so that a sub-mesh's number stays its index here. The first index
    // counts within the joined list: after a sub-mesh of 36 indices, the next begins at 36.
    parts_.push_back({indices.size(), static_cast<GLsizei>(triangles.size())});
    indices.insert(indices.end(), triangles.begin(), triangles.end());
  }

  // The vertex array also remembers the index buffer. Binding that one first would change
  // whichever array was bound before.
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)),
               vertices.data(), GL_DYNAMIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(int32_t)),
               indices.data(), GL_DYNAMIC_DRAW);
  SetInputs(0, kFirstOfPlace, sizeof(Vertex), 0);
}

void GlMesh::Draw(int sub_mesh, GLuint places, size_t offset, int count) const {
  // Throws if there is no such sub-mesh, as before the first upload.
  const Part& part = parts_.at(static_cast<size_t>(sub_mesh));
  if (part.IndexCount == 0) return;
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, places);
  // The draw call itself has no first instance, so the inputs are moved instead: a batch that
  // starts at the third place has an offset of 2 * sizeof(GlPlace).
  SetInputs(kFirstOfPlace, std::size(kInputs), sizeof(GlPlace), offset);
  glDrawElementsInstanced(GL_TRIANGLES, part.IndexCount, GL_UNSIGNED_INT,
                          ToPointer(part.FirstIndex * sizeof(int32_t)), count);
}

}  // namespace Pellix::inline Platform
