/*
 * Walks scene trees, builds rendering assets, and checks or resets the layout of interface
 * objects. The searches and recursive setters share one depth-first walk, `VisitTree`, and differ
 * only in the callback: a search returns true to stop at its match, the others return false to
 * reach the whole tree. Meshes made from arrays pass through `CreateMeshWithVertices`, which fills
 * an empty asset from `CreateMesh`. No state is kept here between calls.
 */
#include "core/utils/engine_utils.h"

#include <algorithm>

#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/render_texture.h"
#include "platform/rendering/shader.h"
#include "platform/text/culture.h"
#include "platform/text/format.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"

namespace Pellix::inline Utils {

/// Visits the objects until `visit` returns true, and returns whether it has.
static bool VisitTree(const Ref<SceneObject>& root, auto&& visit) {
  // A parent comes before its children, and a true result passes up through every level, so
  // nothing after the match is visited.
  if (visit(root)) return true;
  for (int i = 0; i < root->GetChildCount(); i++) {
    if (VisitTree(root->GetChild(i), visit)) return true;
  }
  return false;
}

Ref<SceneObject> EngineUtils::FindChildWithName(const Ref<SceneObject>& root,
                                                std::string_view name) {
  Ref<SceneObject> found;
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    if (object->GetName() == name) found = object;
    return found != nullptr;
  });
  return found;
}

void EngineUtils::GetAllChilds(const Ref<SceneObject>& root, std::string_view starts_with,
                               std::string_view contains, std::string_view ends_with,
                               std::vector<Ref<SceneObject>>& found) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    const std::string_view name = object->GetName();
    // The tests are independent, so the matched parts may overlap: the name "Box" passes with
    // "Box", "o" and "ox".
    if (name.starts_with(starts_with) && name.find(contains) != std::string_view::npos &&
        name.ends_with(ends_with)) {
      found.push_back(object);
    }
    return false;
  });
}

void EngineUtils::SetLayerRecursively(const Ref<SceneObject>& root, int layer) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    object->SetLayer(layer);
    return false;
  });
}

void EngineUtils::SetLayerRecursively(const Ref<SceneObject>& root, int layer,
                                      std::span<const int> whitelist) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    // Each object is judged by the layer it had before the change. One that isn't listed keeps its
    // layer, but its children are still visited.
    if (std::ranges::find(whitelist, object->GetLayer()) != whitelist.end()) {
      object->SetLayer(layer);
    }
    return false;
  });
}

void EngineUtils::SetActiveRecursively(const Ref<SceneObject>& root, bool active) {
  VisitTree(root, [&](const Ref<SceneObject>& object) {
    object->SetActive(active);
    return false;
  });
}

// Only scales enter the product; the rotation of a parent has no effect. Local scales of 2, 3 and
// 0.5 along one axis give 3. A null object gives a scale of one.
Vector3 EngineUtils::CalculateAbsoluteScale(const Ref<SceneObject>& object) {
  Vector3 scale = Vector3::One();
  for (Ref<SceneObject> o = object; o; o = o->GetParent()) scale = Scale(scale, o->GetLocalScale());
  return scale;
}

Ref<SceneObject> EngineUtils::InstantiateSceneObject(const Ref<SceneObject>& blueprint,
                                                     const Ref<SceneObject>& parent) {
  const Ref<SceneObject> copy = SceneObject::Copy(blueprint, parent);
  // Set explicitly, so that the name doesn't depend on what `Copy` gives the new object.
  copy->SetName(blueprint->GetName());
  return copy;
}

Ref<Mesh> EngineUtils::CreateMesh() { return CreateAsset<Mesh>(); }

Ref<Mesh> EngineUtils::CreateMeshWithVertices(std::span<const Vector3> vertices,
                                              std::span<const Vector2> uv,
                                              std::span<const int32_t> triangles) {
  const Ref<Mesh> mesh = CreateMesh();
  mesh->SetVertices(vertices);
  mesh->SetTextureCoordinates(uv);
  mesh->SetTriangles(triangles);
  // Normals follow from the vertices and triangles, so both must be set by now.
  mesh->RecomputeNormals();
  return mesh;
}

Ref<Mesh> EngineUtils::CreateQuadMesh() {
  constexpr Vector3 kVertices[] = {{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}};
  constexpr Vector2 kUv[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  // Both triangles share the diagonal from corner 0 to corner 2. The order of the indices decides
  // which side they face: 0, 1, 2 instead of 0, 2, 1 would turn the first one down.
  constexpr int32_t kTriangles[] = {0, 2, 1, 0, 3, 2};
  return CreateMeshWithVertices(kVertices, kUv, kTriangles);
}

Ref<Material> EngineUtils::CreateMaterial(const Ref<Shader>& shader) {
  return CreateAsset<Material>(shader);
}
Ref<Material> EngineUtils::CreateMaterial(const Ref<Material>& model) {
  return CreateAsset<Material>(*model);
}

Ref<RenderTexture> EngineUtils::CreateRenderTexture(int width, int height) {
  constexpr int kDepthBits = 16;
  const auto texture = CreateAsset<RenderTexture>(width, height, kDepthBits);
  texture->SetFilterMode(FilterMode::Point);
  return texture;
}

void EngineUtils::SetUpMeshMaterial(const Ref<SceneObject>& object, const Ref<Mesh>& mesh,
                                    const Ref<Material>& material) {
  object->Add<MeshFilter>()->SetSharedMesh(mesh);
  const Ref<MeshRenderer> renderer = object->Add<MeshRenderer>();
  renderer->SetSharedMaterial(material);
  renderer->CastsShadows = renderer->ReceivesShadows = false;
}

void EngineUtils::ResetUIPosition(const Ref<SceneObject>& object) {
  object->SetLocalPosition({});
  object->SetLocalScale(Vector3::One());
  object->SetLocalRotation({});
  const Ref<RectTransform> rect = object->Get<RectTransform>();
  if (!rect) return;
  // With the anchors on opposite corners of the parent and both offsets zero, no margin is left on
  // any side, whatever size the parent has.
  rect->SetAnchorMin({0, 0});
  rect->SetAnchorMax({1, 1});
  rect->SetOffsetMin({});
  rect->SetOffsetMax({});
}

bool EngineUtils::IsListBox(const Ref<SceneObject>& object) {
  // Without children, only the `LineLayout` counts: a childless scroll view that lacks one is not
  // a list box.
  if (object->GetChildCount() == 0) return object->Get<LineLayout>() != nullptr;
  const Ref<ScrollView> scroll_view = object->Get<ScrollView>();
  if (!scroll_view || object->GetChildCount() != 1) return false;
  const Ref<SceneObject> window = object->GetChild(0);
  if (!window->Get<Mask>() || window->GetChildCount() != 1) return false;
  if (!window->GetChild(0)->Get<GridLayout>()) return false;
  // Tested last, so only an object with the whole expected nesting can throw. Other shapes have
  // returned false by now.
  if (scroll_view->GetViewport()) return true;
  throw Exception(
      Format("The Scroll Rect SceneObject {0} has an invalid ViewPort.", object->GetName()));
}

std::string EngineUtils::FormatBytes(int64_t bytes, std::string_view locale) {
  // Negative counts end here too: -5000 gives "-5000 bytes".
  if (bytes <= 1023) return Format("{0} bytes", bytes);
  const float kilobytes = static_cast<float>(bytes) / 1024;
  // 1048575 is the last count shown in Kb; Mb is the largest unit. 5000000 bytes are 4882.8 Kb,
  // divided once more to 4.768 and shown as 4.77.
  std::string text =
      bytes <= 1048575 ? Format("{0:#.#} Kb", kilobytes) : Format("{0:#.##} Mb", kilobytes / 1024);
  // The number is formatted with a point, which is then exchanged for the locale's separator. The
  // unit texts contain no point, so the first one found is the decimal point.
  if (const size_t point = text.find('.'); point != std::string::npos) {
    text.replace(point, 1, Culture::Find(locale).GetDecimalSeparator());
  }
  return text;
}

}  // namespace Pellix::inline Utils
