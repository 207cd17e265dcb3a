#pragma once

#include <vector>

#include "platform/rendering/mesh_renderer.h"

namespace Pellix::inline Platform {

/// Draws a mesh that bends with its bones, which are found by name below the component's object. If
/// one is missing, its part of the mesh follows that object.
class SkinnedMeshRenderer final : public CopyableComponent<SkinnedMeshRenderer, Renderer> {
 public:
  const Ref<Mesh>& GetSharedMesh() const { return mesh_.Get(); }
  void SetSharedMesh(const Ref<Mesh>& mesh);

 private:
  void AddTo(DrawList& list) override;
  void OnCopied(const CopiedObjects& copies) override;

  void FindBones(const Mesh& mesh);
  /// Updates `places_`. Returns the bounds of the bent mesh in the world.
  Bounds PlaceBones(const Mesh& mesh);

  ShownAsset<Mesh> mesh_;
  std::vector<Ref<SceneObject>> bones_;  // Empty until `FindBones`.
  std::vector<Affine> places_;           // For each bone: from mesh to world space.
};

}  // namespace Pellix::inline Platform
