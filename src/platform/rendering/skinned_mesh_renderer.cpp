/*
 * Draws a mesh whose vertices follow scene objects. `AddTo` looks the bones up when their number
 * differs from the mesh's, computes their places anew on each call that gets past its first check,
 * and adds one entry for each sub-mesh. Clearing `bones_` is thus how the other methods ask for a
 * new lookup.
 */
#include "platform/rendering/skinned_mesh_renderer.h"

#include "platform/scenes/scene_object.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

void SkinnedMeshRenderer::SetSharedMesh(const Ref<Mesh>& mesh) {
  mesh_ = mesh;
  bones_.clear();
}

void SkinnedMeshRenderer::OnCopied(const CopiedObjects& copies) {
  Renderer::OnCopied(copies);
  // The copy must bend with the objects below its own object, not with those of the source.
  bones_.clear();
}

void SkinnedMeshRenderer::FindBones(const Mesh& mesh) {
  const Ref<SceneObject> object = GetObject();
  bones_.clear();
  for (const Bone& bone : mesh.GetBones()) {
    bones_.push_back(object->FindBelow(bone.Name));
    // A missing bone stays in the list as null, so that indices match those of `mesh.GetBones()`.
    if (bones_.back()) continue;
    Console::Write(ConsoleType::Warning, object->GetName() + " lacks the bone " + bone.Name);
  }
}

Bounds SkinnedMeshRenderer::PlaceBones(const Mesh& mesh) {
  const Affine& own_place = GetObject()->GetWorld();
  places_.clear();
  Box box;
  for (size_t i = 0; i < bones_.size(); i++) {
    const Bone& bone = mesh.GetBones()[i];
    const SceneObject* object = bones_[i].Get();
    // Read from right to left: from the mesh to the bone's space, then to the world.
    places_.push_back(object ? object->GetWorld() * bone.FromMesh : own_place);
    box.Add(object ? bone.Reach.PlacedBy(object->GetWorld())
                   : mesh.GetBounds().PlacedBy(own_place));
  }
  return box.GetBounds();
}

void SkinnedMeshRenderer::AddTo(DrawList& list) {
  const Mesh* mesh = GetSharedMesh().Get();
  if (!mesh || mesh->GetBones().empty() || (list.IsForShadows() && !CastsShadows)) return;
  if (bones_.size() != mesh->GetBones().size()) FindBones(*mesh);
  // `PlaceBones` also fills `places_`, which the entries below use.
  const std::optional<DrawOrder> order = FindOrder(list, PlaceBones(*mesh));
  if (!order) return;
  for (int sub_mesh = 0; sub_mesh < mesh->GetSubMeshCount(); sub_mesh++) {
    list.Add({.Geometry = mesh,
              .SubMesh = sub_mesh,
              .Surface = FindMaterial(sub_mesh),
              .Place = &GetObject()->GetWorld(),
              .ReceivesShadows = ReceivesShadows,
              .Bones = places_},
             *order);
  }
}

}  // namespace Pellix::inline Platform
