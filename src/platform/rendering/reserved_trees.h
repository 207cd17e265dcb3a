#pragma once

namespace Pellix::inline Platform {

class Camera;
class SceneObject;
template <class T>
class Ref;

/// Trees of the scene that one camera alone shows, whatever the others see: screens overlap in the
/// world and share their layers.
class ReservedTrees {
 public:
  /// Until `Release`. `root` and all below it; a null camera leaves them to none.
  static void Reserve(const SceneObject& root, const Ref<Camera>& camera);
  static void Release(const SceneObject& root);

  /// By the nearest reserved tree that the object lies in.
  static bool MayShow(const Camera& camera, const SceneObject& object);
};

}  // namespace Pellix::inline Platform
