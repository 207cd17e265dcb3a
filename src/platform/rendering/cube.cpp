/*
 * Builds the shared cube mesh on first use and creates scene objects that show it, with a matching
 * box collider.
 */
#include "platform/rendering/cube.h"

#include "platform/rendering/mesh_renderer.h"
#include "platform/scenes/scene_object.h"
#include "platform/shapes/colliders.h"

namespace Pellix::inline Platform {

Ref<Mesh> GetCubeMesh() {
  static Ref<Mesh> cube;
  // Tested on each call rather than once, so that a new mesh is built if the old one is gone.
  if (cube) return cube;
  std::vector<Vector3> vertices;
  std::vector<Vector3> normals;
  std::vector<Vector2> coordinates;
  std::vector<int32_t> triangles;
  for (const Vector3& normal :
       {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
    const Quaternion side = Quaternion::Look(-normal);
    const auto first = static_cast<int32_t>(vertices.size());
    for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
      // Local z points into the cube, so -0.5 puts the side outwards: for the normal {1, 0, 0} all
      // four corners get x = 0.5. Sides don't share vertices, as their normals differ, which makes
      // 24 in all.
      vertices.push_back(side * Vector3{corner.X - 0.5F, corner.Y - 0.5F, -0.5F});
      normals.push_back(normal);
      coordinates.push_back(corner);
    }
    for (const int32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
  }
  cube = CreateAsset<Mesh>("Cube");
  cube->SetVertices(vertices);
  cube->SetNormals(normals);
  cube->SetTextureCoordinates(coordinates);
  cube->SetTriangles(triangles);
  return cube;
}

Ref<SceneObject> SceneObject::CreateCube() {
  const Ref<SceneObject> object = Create("Cube");
  object->Add<MeshFilter>()->SetSharedMesh(GetCubeMesh());
  static Ref<Material> material;
  // One material serves all cubes, so changing it changes each of them.
  if (!material) material = CreateAsset<Material>(Shader::Find("Pellix/Lit"), "Cube");
  object->Add<MeshRenderer>()->SetSharedMaterial(material);
  object->Add<BoxCollider>();
  return object;
}

}  // namespace Pellix::inline Platform
