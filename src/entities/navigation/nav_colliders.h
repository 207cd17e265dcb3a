#pragma once

#include <memory>

#include "entities/navigation/navigation_mesh.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Refers to the triangle that the collider of the same scene object represents.
class NavPolyRef final : public Component {
 public:
  explicit NavPolyRef(const Vantor::Triangle* triangle = nullptr) : Triangle(triangle) {}

  const Vantor::Triangle* const Triangle;
};

/// Owns a mesh, and a collider for each of its triangles. The 2D queries of `Shapes` find these
/// colliders on the layer `NAVIGATION`.
class NavColliders {
 public:
  explicit NavColliders(std::unique_ptr<const NavigationMesh> mesh);
  NavColliders(const NavColliders&) = delete;
  NavColliders& operator=(const NavColliders&) = delete;
  ~NavColliders();

  const NavigationMesh& GetMesh() const { return *mesh_; }

 private:
  std::unique_ptr<const NavigationMesh> mesh_;
  Ref<SceneObject> container_;
};

}  // namespace Vantor
