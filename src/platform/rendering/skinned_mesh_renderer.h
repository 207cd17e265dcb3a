#pragma once

#include <vector>

#include "platform/rendering/mesh_renderer.h"

namespace Pellix::inline Platform {

/// Draws a mesh that bends with its bones: the objects of their names below its own. Where one is
/// missing, its part of the mesh stays with the object.
class SkinnedMeshRenderer final : public CopyableComponent<SkinnedMeshRenderer, Renderer> {
 public:
  const Ref<Mesh>& GetSharedMesh() const { return mesh_.Get(); }
  void SetSharedMesh(const Ref<Mesh>& mesh);

 private:
  void AddTo(DrawList& list) override;
  void OnCopied(const CopiedObjects& copies) override;

  void FindBones(const Mesh& mesh);
  /// Puts the bones into their places; the box around all that they move.
  Bounds PlaceBones(const Mesh& mesh);

  ShownAsset<Mesh> mesh_;
  std::vector<Ref<SceneObject>> bones_;  // Once they have been looked for.
  std::vector<Affine> places_;           // From the mesh into the world.
};

}  // namespace Pellix::inline Platform
