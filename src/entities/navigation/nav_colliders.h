#pragma once

#include <memory>

#include "entities/navigation/navigation_mesh.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Leads from a collider that a query has found to its triangle.
class NavPolyRef final : public Component {
 public:
  explicit NavPolyRef(const Vantor::Triangle* triangle = nullptr) : Triangle(triangle) {}

  const Vantor::Triangle* const Triangle;
};

/// A mesh whose triangles the queries of `Shapes` find on the layer `NAVIGATION`, for as long as
/// this object lives.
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
