#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "platform/math/bounds.h"
#include "platform/rendering/color32.h"
#include "platform/rendering/graphics_asset.h"
#include "platform/rendering/skin.h"

namespace Pellix::inline Platform {

class Mesh;

/// A part of a mesh, for `Mesh::Combine`.
struct CombineEntry {
  Ref<Mesh> Source;
  int SubMesh = 0;
};

/// Triangles between vertices, clockwise as seen from their front. Every list but the positions may
/// be shorter or empty: vertices without a value are white, at texture coordinate (0, 0) and
/// without a normal. A sub-mesh with an invalid index isn't drawn.
class Mesh : public GraphicsAsset {
 public:
  explicit Mesh(std::string_view name = "") : GraphicsAsset(name) {}
  Mesh(const Mesh& other) = default;

  const std::vector<Vector3>& GetVertices() const { return vertices_; }
  void SetVertices(std::span<const Vector3> vertices) { Set(vertices_, vertices); }
  const std::vector<Vector3>& GetNormals() const { return normals_; }
  void SetNormals(std::span<const Vector3> normals) { Set(normals_, normals); }
  /// (0, 0) is the lower left corner of a texture.
  const std::vector<Vector2>& GetTextureCoordinates() const { return coordinates_; }
  void SetTextureCoordinates(std::span<const Vector2> coordinates) {
    Set(coordinates_, coordinates);
  }
  /// The coordinates in lightmaps; where they are missing, the texture coordinates are used.
  const std::vector<Vector2>& GetLightmapCoordinates() const { return lightmap_coordinates_; }
  void SetLightmapCoordinates(std::span<const Vector2> coordinates) {
    Set(lightmap_coordinates_, coordinates);
  }
  const std::vector<Color32>& GetColors() const { return colors_; }
  void SetColors(std::span<const Color32> colors) { Set(colors_, colors); }

  /// At most 256. A mesh with bones is shown by a `SkinnedMeshRenderer`.
  const std::vector<Bone>& GetBones() const { return bones_; }
  /// In the order of the vertices.
  const std::vector<BoneWeights>& GetBoneWeights() const { return bone_weights_; }
  /// Also computes each `Bone::Reach`, so the vertices must be set before.
  void SetBones(std::vector<Bone> bones, std::span<const BoneWeights> weights);

  /// Each sub-mesh is drawn with a material of its own.
  int GetSubMeshCount() const { return static_cast<int>(triangles_.size()); }
  /// Three indices of vertices for each triangle. Empty if there is no such sub-mesh.
  std::span<const int32_t> GetTriangles(int sub_mesh = 0) const;
  void SetTriangles(std::span<const int32_t> triangles, int sub_mesh = 0);
  /// False if a triangle refers to a missing vertex.
  bool IsSound(int sub_mesh) const;

  void Clear();
  /// Sets each vertex's normal to the mean normal of its triangles, weighted by their area.
  void RecomputeNormals();
  /// Replaces the contents by all entries, untransformed, in a single sub-mesh. Entries may be
  /// parts of this mesh; destroyed and invalid ones are left out.
  void Combine(std::span<const CombineEntry> entries);

  /// Of all vertices.
  const Bounds& GetBounds() const;

  static constexpr auto GetFields() {
    return std::tuple(&Mesh::vertices_, &Mesh::normals_, &Mesh::coordinates_,
                      &Mesh::lightmap_coordinates_, &Mesh::colors_, &Mesh::triangles_,
                      &Mesh::bones_, &Mesh::bone_weights_);
  }

 private:
  template <class T>
  void Set(std::vector<T>& list, std::span<const T> values) {
    // Reuses the list's memory, since trails are rebuilt in every frame.
    list.assign(values.begin(), values.end());
    MarkChanged();
  }

  std::vector<Vector3> vertices_;
  std::vector<Vector3> normals_;
  std::vector<Vector2> coordinates_;
  std::vector<Vector2> lightmap_coordinates_;
  std::vector<Color32> colors_;
  std::vector<std::vector<int32_t>> triangles_;
  std::vector<Bone> bones_;
  std::vector<BoneWeights> bone_weights_;

  mutable Bounds bounds_;
  mutable uint32_t bounds_version_ = 0;
};

}  // namespace Pellix::inline Platform
