#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {
class Material;
class Mesh;
class RenderTexture;
class Shader;
}  // namespace Pellix::inline Platform

namespace Pellix::inline Utils {

/// Small operations on the engine's objects. Trees are visited from the root down, children in
/// their order. Created assets exist until `Destroy`.
class EngineUtils {
 public:
  /// The first object of the tree with exactly this name, `root` included; null if there is none.
  static Ref<SceneObject> FindChildWithName(const Ref<SceneObject>& root, std::string_view name);
  /// Appends the objects of the tree whose names pass all three tests; empty texts always pass.
  static void GetAllChilds(const Ref<SceneObject>& root, std::string_view starts_with,
                           std::string_view contains, std::string_view ends_with,
                           std::vector<Ref<SceneObject>>& found);
  static void SetLayerRecursively(const Ref<SceneObject>& root, int layer);
  /// Changes only objects whose layer is in the whitelist.
  static void SetLayerRecursively(const Ref<SceneObject>& root, int layer,
                                  std::span<const int> whitelist);
  static void SetActiveRecursively(const Ref<SceneObject>& root, bool active);
  /// The product of the local scales up to the tree's root.
  static Vector3 CalculateAbsoluteScale(const Ref<SceneObject>& object);

  /// The component of `start`, or of the nearest object above that has one; null if none has.
  template <class T>
  static Ref<T> GetParentWithComponent(const Ref<SceneObject>& start) {
    return start ? start->GetUpward<T>() : nullptr;
  }
  /// A copy with the blueprint's own name and with the same local placement, below `parent`.
  static Ref<SceneObject> InstantiateSceneObject(const Ref<SceneObject>& blueprint,
                                                 const Ref<SceneObject>& parent = nullptr);

  static Ref<Mesh> CreateMesh();
  /// Also computes the normals.
  static Ref<Mesh> CreateMeshWithVertices(std::span<const Vector3> vertices,
                                          std::span<const Vector2> uv,
                                          std::span<const int32_t> triangles);
  /// On the ground, from the origin to (1, 0, 1), facing up.
  static Ref<Mesh> CreateQuadMesh();
  static Ref<Material> CreateMaterial(const Ref<Shader>& shader);
  static Ref<Material> CreateMaterial(const Ref<Material>& model);
  /// With a depth buffer, and without interpolation between texels.
  static Ref<RenderTexture> CreateRenderTexture(int width, int height);
  /// Makes the object show the mesh with this material, without shadows.
  static void SetUpMeshMaterial(const Ref<SceneObject>& object, const Ref<Mesh>& mesh,
                                const Ref<Material>& material);

  /// Resets the object's position, rotation and scale. Its `RectTransform`, if any, then fills the
  /// parent.
  static void ResetUIPosition(const Ref<SceneObject>& object);
  /// Whether the object of a template is meant to hold items: a scroll view around a mask around a
  /// grid, or an empty `LineLayout`. Throws for such a scroll view if its mask has no rectangle.
  static bool IsListBox(const Ref<SceneObject>& object);

  /// "4.77 Mb", "1.5 Kb" or "12 bytes", with the decimal separator of `locale`.
  static std::string FormatBytes(int64_t bytes, std::string_view locale);
};

}  // namespace Pellix::inline Utils
