#pragma once

namespace Pellix::inline Platform {

class Camera;
class SceneObject;
template <class T>
class Ref;

/// Parts of the scene tree that only one camera draws: canvases of different cameras may overlap in
/// the world and have the same layers.
class ReservedTrees {
 public:
  /// Until `Release`, only `camera` draws `root` and all below it; if `camera` is null, none does.
  static void Reserve(const SceneObject& root, const Ref<Camera>& camera);
  static void Release(const SceneObject& root);

  /// Whether `camera` may draw the object; the nearest reserved tree around it decides.
  static bool MayShow(const Camera& camera, const SceneObject& object);
};

}  // namespace Pellix::inline Platform
