/*
 * Turns enabled renderers into entries of draw lists. A renderer is registered with `Drawing`
 * while it is enabled; `AddTo` then takes the mesh from the object's filter, asks `FindOrder`
 * whether the list shows its bounds, and adds an entry for each sub-mesh with the material of the
 * same index. The names of sorting layers are in one list that all renderers share, and a renderer
 * keeps only an index into it.
 */
#include "platform/rendering/mesh_renderer.h"

#include <algorithm>

#include "platform/rendering/drawing.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

// Names are only appended: removing or reordering them would move existing renderers to other
// layers.
static std::vector<std::string>& GetSortingLayers() {
  static std::vector<std::string> names = {"Default"};
  return names;
}

void Renderer::OnEnable() { Drawing::Add(*this); }
void Renderer::OnDisable() { Drawing::Remove(*this); }

void Renderer::OnCopied(const CopiedObjects& copies) { copies.Repoint(ProbeAnchor); }

Ref<Material> Renderer::GetSharedMaterial() const {
  return materials_.empty() ? nullptr : materials_[0].Get();
}

void Renderer::SetSharedMaterial(const Ref<Material>& material) {
  if (materials_.empty()) materials_.emplace_back();
  materials_[0] = material;
}

std::vector<Ref<Material>> Renderer::GetSharedMaterials() const {
  std::vector<Ref<Material>> materials;
  for (const ShownAsset<Material>& material : materials_) materials.push_back(material.Get());
  return materials;
}

void Renderer::SetSharedMaterials(const std::vector<Ref<Material>>& materials) {
  // Holds the new materials before releasing the old ones: some may be in both lists.
  materials_ = std::vector<ShownAsset<Material>>(materials.begin(), materials.end());
}

Ref<Material> Renderer::GetMaterial() {
  return materials_.empty() ? nullptr : materials_[0].GetOwn();
}

// A negative index becomes a huge `size_t`, so one comparison rejects both ends.
const Material* Renderer::FindMaterial(int sub_mesh) const {
  const auto index = static_cast<size_t>(sub_mesh);
  return index < materials_.size() ? materials_[index].Get().Get() : nullptr;
}

std::optional<DrawOrder> Renderer::FindOrder(const DrawList& list, const Bounds& bounds) const {
  if (list.Shows(*GetObject(), bounds)) {
    return DrawOrder{sorting_layer_, sorting_order_, list.GetDistance(bounds.Center)};
  }
  // Being out of view is normal, but bounds with an infinite or NaN coordinate are worth a report.
  // Any such coordinate makes the dot product non-finite, so one test covers all six.
  if (!std::isfinite(Dot(bounds.Center, bounds.HalfSize))) Drawing::ReportNowhere(GetObject());
  return std::nullopt;
}

std::string Renderer::GetSortingLayerName() const {
  const auto index = static_cast<size_t>(sorting_layer_);
  return index < GetSortingLayers().size() ? GetSortingLayers()[index] : "";
}

void Renderer::SetSortingLayerName(std::string_view name) {
  std::vector<std::string>& names = GetSortingLayers();
  const auto found = std::ranges::find(names, name);
  // Computed before `emplace_back`, which may invalidate `found`. A new name gets the old size as
  // its id: 1 if there was only "Default".
  sorting_layer_ = static_cast<int>(found - names.begin());
  if (found == names.end()) names.emplace_back(name);
}

void MeshRenderer::OnCopied(const CopiedObjects& copies) {
  Renderer::OnCopied(copies);
  copies.Repoint(filter_);
}

void MeshRenderer::AddTo(DrawList& list) {
  if (list.IsForShadows() && !CastsShadows) return;
  const Ref<SceneObject> object = GetObject();
  // Searched again as long as there is none, so the filter may be added after the renderer.
  if (!filter_) filter_ = object->Get<MeshFilter>();
  const Mesh* mesh = filter_ ? filter_->GetSharedMesh().Get() : nullptr;
  if (!mesh) return;
  const Affine& place = object->GetWorld();
  const std::optional<DrawOrder> order = FindOrder(list, mesh->GetBounds().PlacedBy(place));
  if (!order) return;
  for (int sub_mesh = 0; sub_mesh < mesh->GetSubMeshCount(); sub_mesh++) {
    // All sub-meshes share one order, as it comes from the bounds of the whole mesh.
    list.Add({mesh, sub_mesh, FindMaterial(sub_mesh), &place, Lightmap.ScaleOffset, Lightmap.Index,
              ReceivesShadows},
             *order);
  }
}

void BatchStatic(const SceneObject& root, std::span<const Ref<SceneObject>> objects) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) object->SetStatic(true);
  }
  std::vector<Ref<MeshRenderer>> renderers;
  // If `objects` has entries, `renderers` stays empty and the loop below does nothing.
  if (objects.empty()) root.FindAll(renderers);
  for (const Ref<MeshRenderer>& renderer : renderers) renderer->GetObject()->SetStatic(true);
}

}  // namespace Pellix::inline Platform
