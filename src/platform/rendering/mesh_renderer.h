#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/shown_asset.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Which mesh its object shows.
class MeshFilter final : public CopyableComponent<MeshFilter> {
 public:
  const Ref<Mesh>& GetSharedMesh() const { return mesh_.Get(); }
  void SetSharedMesh(const Ref<Mesh>& mesh) { mesh_ = mesh; }
  /// This component's own copy of the shared mesh, created if needed.
  const Ref<Mesh>& GetMesh() { return mesh_.GetOwn(); }

 private:
  ShownAsset<Mesh> mesh_;
};

enum class LightProbeUsage { Off, Blend };
enum class ReflectionProbeUsage { Off, Blend };

/// Which part of which lightmap lights a renderer's mesh.
struct LightmapPlace {
  /// -1 for none.
  int Index = -1;
  /// Scale and offset of the lightmap coordinates.
  Vector4 ScaleOffset = {1, 1, 0, 0};
};

/// Base of components that draw an object: materials, order of drawing, and lighting.
class Renderer : public Component, public Drawable {
 public:
  /// The first material; null if there is none.
  Ref<Material> GetSharedMaterial() const;
  void SetSharedMaterial(const Ref<Material>& material);
  std::vector<Ref<Material>> GetSharedMaterials() const;
  void SetSharedMaterials(const std::vector<Ref<Material>>& materials);
  /// This renderer's own copy of the first material, created if needed.
  Ref<Material> GetMaterial();

  // Among transparent things, higher values are in front.
  int GetSortingOrder() const { return sorting_order_; }
  void SetSortingOrder(int order) { sorting_order_ = order; }
  int GetSortingLayerId() const { return sorting_layer_; }
  void SetSortingLayerId(int id) { sorting_layer_ = id; }
  /// A sorting layer gets its id when its name is first set; "Default" has 0.
  std::string GetSortingLayerName() const;
  void SetSortingLayerName(std::string_view name);

  LightmapPlace Lightmap;
  /// Has no effect, like the settings for probes below.
  LightmapPlace RealtimeLightmap;
  bool CastsShadows = true;
  bool ReceivesShadows = true;
  LightProbeUsage LightProbes = LightProbeUsage::Blend;
  ReflectionProbeUsage ReflectionProbes = ReflectionProbeUsage::Blend;
  Ref<SceneObject> ProbeAnchor;

 protected:
  /// The material of a sub-mesh; null if it has none.
  const Material* FindMaterial(int sub_mesh) const;
  /// The drawing order for the list's camera; none if the list doesn't show `bounds`.
  std::optional<DrawOrder> FindOrder(const DrawList& list, const Bounds& bounds) const;
  void OnCopied(const CopiedObjects& copies) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<ShownAsset<Material>> materials_;
  int sorting_order_ = 0;
  int sorting_layer_ = 0;
};

/// Draws the mesh of the `MeshFilter` on the same object.
class MeshRenderer final : public CopyableComponent<MeshRenderer, Renderer> {
 private:
  void AddTo(DrawList& list) override;
  void OnCopied(const CopiedObjects& copies) override;

  Ref<MeshFilter> filter_;
};

/// Marks `objects` as static or, if empty, the active objects with a mesh from `root` down. Meshes
/// aren't merged, since cameras already draw equal ones in one call and skip invisible ones.
void BatchStatic(const SceneObject& root, std::span<const Ref<SceneObject>> objects = {});

}  // namespace Pellix::inline Platform
