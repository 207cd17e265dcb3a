/*
 * Checks that combining meshes keeps the order of the entries, skips unusable ones and fills in
 * missing colours, and that a filter's own mesh is made once and lives as long as a filter shows
 * it. Each test creates a `TestApplication` before any asset. The helper's triangles differ in x,
 * which tells from which entry a vertex came.
 */
#include "platform/rendering/mesh.h"

#include <gtest/gtest.h>

#include "platform/rendering/cube.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

/// One triangle that lies on the ground and faces up.
Ref<Mesh> CreateTriangle(float x) {
  const auto mesh = CreateAsset<Mesh>("triangle");
  // The edges from the first vertex are (0, 0, 1) and (1, 0, 0); their cross product is (0, 1, 0),
  // which points up.
  mesh->SetVertices(std::array<Vector3, 3>{{{x, 0, 0}, {x, 0, 1}, {x + 1, 0, 0}}});
  mesh->SetTriangles(std::array{0, 1, 2});
  return mesh;
}

TEST(Mesh, CombinesMeshesAndLeavesOutInvalidOnes) {
  TestApplication application;
  const Ref<Mesh> sum = CreateTriangle(0);
  const Ref<Mesh> colored = CreateTriangle(5);
  colored->SetColors(std::array{Color32(1, 2, 3)});
  const Ref<Mesh> unsound = CreateTriangle(9);
  unsound->SetTriangles(std::array{0, 1, -1});
  const Ref<Mesh> destroyed = CreateTriangle(9);
  Destroy(destroyed);
  // `sum` is both target and first entry, so its old contents must survive until they are copied.
  sum->Combine(std::array<CombineEntry, 4>{{{sum}, {unsound}, {destroyed}, {colored}}});
  ASSERT_EQ(sum->GetVertices().size(), 6U);
  EXPECT_EQ(sum->GetVertices()[3].X, 5);
  EXPECT_EQ(std::vector(sum->GetTriangles().begin(), sum->GetTriangles().end()),
            (std::vector{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(sum->GetColors()[0], Color32()) << "what has no colour is white";
  EXPECT_EQ(sum->GetColors()[3], Color32(1, 2, 3));
  // The triangles reach from x = 0 to 1 and from 5 to 6, so the middle is 3.
  EXPECT_FLOAT_EQ(sum->GetBounds().Center.X, 3);

  sum->RecomputeNormals();
  EXPECT_EQ(sum->GetNormals()[0], Vector3::Up()) << "clockwise from its front";
}

TEST(MeshFilter, GetMeshCopiesTheSharedMeshOnce) {
  TestApplication application;
  const Ref<SceneObject> object = SceneObject::CreateCube();
  const Ref<MeshFilter> filter = object->Get<MeshFilter>();
  const Ref<Mesh> own = filter->GetMesh();
  EXPECT_NE(own, GetCubeMesh());
  EXPECT_EQ(filter->GetMesh(), own);
  EXPECT_EQ(filter->GetSharedMesh(), own);

  const Ref<MeshFilter> other = SceneObject::CreateCube()->Get<MeshFilter>();
  other->SetSharedMesh(own);
  object->Destroy();
  application.Step();
  EXPECT_TRUE(own) << "somebody still shows it";
  EXPECT_EQ(other->GetMesh(), own) << "and is now the only one";
  // Ends the last use of the copy, which destroys it, unlike the common cube mesh.
  other->SetSharedMesh(GetCubeMesh());
  EXPECT_FALSE(own);
  EXPECT_TRUE(GetCubeMesh());
}

}  // namespace
}  // namespace Pellix
