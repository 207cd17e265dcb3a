/*
 * Edits a mesh's vertices and triangles and derives normals, bone reaches and bounds from them.
 * Triangles are lists of corners, one list for each sub-mesh, and a corner is an index into the
 * vertices. Corners aren't checked when they are set, so code that follows them asks `IsSound`
 * first. Changes raise the asset's version, which also tells `GetBounds` that its stored result is
 * outdated.
 */
#include "platform/rendering/mesh.h"

#include <algorithm>

namespace Pellix::inline Platform {

std::span<const int32_t> Mesh::GetTriangles(int sub_mesh) const {
  if (sub_mesh < 0 || sub_mesh >= GetSubMeshCount()) return {};
  return triangles_[static_cast<size_t>(sub_mesh)];
}

void Mesh::SetTriangles(std::span<const int32_t> triangles, int sub_mesh) {
  if (sub_mesh < 0) throw ArgumentException("There is no sub-mesh before the first");
  // Sub-meshes that are skipped over are created empty: setting 2 on a mesh with one also creates
  // 1.
  if (sub_mesh >= GetSubMeshCount()) triangles_.resize(static_cast<size_t>(sub_mesh) + 1);
  Set(triangles_[static_cast<size_t>(sub_mesh)], triangles);
}

bool Mesh::IsSound(int sub_mesh) const {
  const auto exists = [&](int32_t corner) {
    // The cast turns a negative corner into a huge number, so one comparison rejects both ends.
    return static_cast<size_t>(corner) < vertices_.size();
  };
  return std::ranges::all_of(GetTriangles(sub_mesh), exists);
}

// Measures how far each bone's vertices extend in the bone's own space. It reads the present
// vertices, so they must be set before the bones.
void Mesh::SetBones(std::vector<Bone> bones, std::span<const BoneWeights> weights) {
  std::vector<Box> reaches(bones.size());
  for (size_t i = 0; i < std::min(weights.size(), vertices_.size()); i++) {
    for (size_t j = 0; j < 4; j++) {
      const size_t bone = weights[i].Bones[j];
      if (weights[i].Weights[j] == 0 || bone >= bones.size()) continue;
      reaches[bone].Add(bones[bone].FromMesh * vertices_[i]);
    }
  }
  for (size_t i = 0; i < bones.size(); i++) bones[i].Reach = reaches[i].GetBounds();
  bones_ = std::move(bones);
  Set(bone_weights_, weights);
}

void Mesh::Clear() {
  vertices_.clear();
  normals_.clear();
  coordinates_.clear();
  lightmap_coordinates_.clear();
  colors_.clear();
  bones_.clear();
  bone_weights_.clear();
  // Empties the lists but keeps the number of sub-meshes.
  for (std::vector<int32_t>& triangles : triangles_) triangles.clear();
  MarkChanged();
}

void Mesh::RecomputeNormals() {
  normals_.assign(vertices_.size(), {});
  for (int sub_mesh = 0; sub_mesh < GetSubMeshCount(); sub_mesh++) {
    if (!IsSound(sub_mesh)) continue;
    const std::span<const int32_t> corners = GetTriangles(sub_mesh);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const Vector3& first = vertices_[corners[i]];
      // The cross product's length grows with the triangle's area, so large triangles count for
      // more in a shared corner's normal.
      const Vector3 normal =
          Cross(vertices_[corners[i + 1]] - first, vertices_[corners[i + 2]] - first);
      for (const int32_t corner : corners.subspan(i, 3)) normals_[corner] += normal;
    }
  }
  for (Vector3& normal : normals_) {
    const float length = Length(normal);
    // Vertices without a triangle, or with only flat ones, keep a zero normal instead of being
    // divided by 0.
    if (length > 0) normal = normal / length;
  }
  MarkChanged();
}

/// Appends `count` values to `list`: those of `source`, then `missing` for the rest.
template <class T>
static void Append(std::vector<T>& list, const std::vector<T>& source, size_t count,
                   const T& missing) {
  const size_t end = list.size() + count;
  list.insert(list.end(), source.begin(), source.begin() + std::min(source.size(), count));
  list.resize(end, missing);
}

void Mesh::Combine(std::span<const CombineEntry> entries) {
  // Collected apart from this mesh, which may itself be one of the sources.
  Mesh sum(GetName());
  std::vector<int32_t> triangles;
  for (const CombineEntry& entry : entries) {
    const Mesh* source = entry.Source.Get();
    if (!source || !source->IsSound(entry.SubMesh)) continue;
    // Corners are shifted past the vertices already collected: after a source with 4 vertices,
    // corner 0 of the next becomes 4.
    const auto first = static_cast<int32_t>(sum.vertices_.size());
    const size_t count = source->vertices_.size();
    for (const int32_t corner : source->GetTriangles(entry.SubMesh)) {
      triangles.push_back(first + corner);
    }
    // Each list grows by `count` even if the source lacks those values, so that all stay aligned
    // with the vertices.
    Append(sum.vertices_, source->vertices_, count, {});
    Append(sum.normals_, source->normals_, count, {});
    Append(sum.coordinates_, source->coordinates_, count, {});
    Append(sum.lightmap_coordinates_,
           source->lightmap_coordinates_.empty() ? source->coordinates_
                                                 : source->lightmap_coordinates_,
           count, {});
    Append(sum.colors_, source->colors_, count, {});
  }
  vertices_ = std::move(sum.vertices_);
  normals_ = std::move(sum.normals_);
  coordinates_ = std::move(sum.coordinates_);
  lightmap_coordinates_ = std::move(sum.lightmap_coordinates_);
  colors_ = std::move(sum.colors_);
  // All sources end up in a single sub-mesh.
  triangles_ = {std::move(triangles)};
  bones_.clear();
  bone_weights_.clear();
  MarkChanged();
}

const Bounds& Mesh::GetBounds() const {
  if (bounds_version_ == GetVersion()) return bounds_;
  bounds_version_ = GetVersion();
  Box box;
  for (const Vector3& vertex : vertices_) box.Add(vertex);
  return bounds_ = box.GetBounds();
}

}  // namespace Pellix::inline Platform
