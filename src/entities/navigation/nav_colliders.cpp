/*
 * Lays a flat polygon collider for each mesh triangle under one container object and ties it to
 * its triangle by a raw pointer, which stays valid because this class keeps the mesh, as const,
 * for its whole life.
 */
#include "entities/navigation/nav_colliders.h"

#include "camera_input/camera_layer.h"
#include "platform/shapes/polygon_collider_2d.h"

namespace Vantor {

NavColliders::NavColliders(std::unique_ptr<const NavigationMesh> mesh)
    : mesh_(std::move(mesh)), container_(SceneObject::Create("NavMeshPolyContainer")) {
  // Drops the height, since the colliders are queried as seen from above.
  const auto from_above = [](const Vertex* v) { return Vector2{v->Position.X, v->Position.Z}; };
  for (const Triangle& triangle : mesh_->GetTriangles()) {
    const Ref<SceneObject> object = SceneObject::Create("NavMeshPoly");
    object->SetParent(container_);
    object->SetLayer(CameraLayer::NAVIGATION);
    object->Add<NavPolyRef>(&triangle);
    const Vector2 path[] = {from_above(triangle.A), from_above(triangle.B), from_above(triangle.C)};
    object->Add<PolygonCollider2D>()->SetPath(path);
  }
}

NavColliders::~NavColliders() {
  if (container_) container_->Destroy();
}

}  // namespace Vantor
