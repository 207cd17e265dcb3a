/*
 * Compares pictures of a jointed finger to check that skinned meshes bend, cast shadows and
 * reflect. `CreateFinger` builds the chain of links, a mesh of three stacked cubes and the weights
 * that tie them together; the tests then pose or light the result. One test compares a whole
 * picture, the other a single pixel whose colour tells which reflection was used.
 */
#include "platform/rendering/skinned_mesh_renderer.h"

#include <gtest/gtest.h>

#include <array>

#include "platform/rendering/camera.h"
#include "platform/rendering/cube.h"
#include "platform/rendering/light.h"
#include "platform/rendering/render_settings.h"
#include "platform/rendering/texture.h"
#include "platform/scenes/scene_object.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

/// A finger of three links, each a child of the one before. Fills its `mesh`, of size 1 × 3 × 1.
Ref<SceneObject> CreateFinger(const Ref<Mesh>& mesh) {
  const Ref<SceneObject> finger = SceneObject::Create("finger");
  Ref<SceneObject> link = finger;
  std::vector<Bone> bones;
  for (int i = 0; i < 3; i++) {
    link = link->AddChild("link" + std::to_string(i));
    // The first link stays at the finger's origin; each later one is 1 above its parent, so link 2
    // is at height 2.
    if (i > 0) link->SetLocalPosition({0, 1, 0});
    Bone bone = {link->GetName(), {}, {}};
    // Undoes the link's height in the unbent pose: link 2 is at height 2, so mesh points move down
    // by 2 into its space.
    bone.FromMesh.Origin = {0, static_cast<float>(-i), 0};
    bones.push_back(bone);
  }
  std::vector<Vector3> vertices;
  std::vector<Vector3> normals;
  std::vector<int32_t> triangles;
  std::vector<BoneWeights> weights;
  for (uint8_t i = 0; i < 3; i++) {
    // Taken before this cube's corners are added, since its triangles count from its own first
    // corner.
    const auto first = static_cast<int32_t>(vertices.size());
    for (const Vector3& corner : GetCubeMesh()->GetVertices()) {
      // Cube `i` reaches from height `i` to `i + 1`, so link `i` is at its lower end and the cube
      // turns about it.
      vertices.push_back(corner + Vector3{0, 0.5F + static_cast<float>(i), 0});
      // Where two links meet, both move the skin equally, so that it stays whole.
      const uint8_t next = std::min<uint8_t>(i + 1, 2);
      // The top of cube 0 has 128 for bone 0 and 127 for bone 1, and the bottom of cube 1 has the
      // same the other way round, so touching corners move alike. At both ends of the finger the
      // two bones are the same one, which then gets all 255.
      weights.push_back(corner.Y > 0 ? BoneWeights{{i, next}, {128, 127}}
                                     : BoneWeights{{i, uint8_t(i > 0 ? i - 1 : 0)}, {127, 128}});
    }
    for (const Vector3& normal : GetCubeMesh()->GetNormals()) normals.push_back(normal);
    for (const int32_t corner : GetCubeMesh()->GetTriangles()) triangles.push_back(first + corner);
  }
  mesh->SetVertices(vertices);
  mesh->SetNormals(normals);
  mesh->SetTriangles(triangles);
  mesh->SetBones(bones, weights);
  const auto renderer = finger->Add<SkinnedMeshRenderer>();
  renderer->SetSharedMesh(mesh);
  renderer->SetSharedMaterial(CreateAsset<Material>(Shader::Find("Pellix/Lit")));
  return finger;
}

TEST(SkinnedMeshRenderer, BendsItsMeshAndShadowWithTheBones) {
  const std::string difference = ComparePicture("fingers", [] {
    const Ref<SceneObject> straight = CreateFinger(CreateAsset<Mesh>("finger"));
    straight->SetPosition({-2, 0, 0});
    // The copy must find its own links; if it kept using those of `straight`, the turns below
    // would not bend it.
    const Ref<SceneObject> bent = SceneObject::Copy(straight);
    bent->SetPosition({1, 0, 0});
    bent->FindBelow("link1")->SetLocalEulerAngles({0, 0, -40});
    // This link is a child of "link1", so the turns add up: 40 degrees at the first joint, 80 in
    // all at the tip.
    bent->FindBelow("link2")->SetLocalEulerAngles({0, 0, -40});
    const Ref<SceneObject> ground = SceneObject::CreateCube();
    // The ground is 1 high, so this puts its top at height 0, where the fingers begin.
    ground->SetPosition({0, -0.5F, 0});
    ground->SetLocalScale({20, 1, 20});
    const Ref<SceneObject> sun = SceneObject::Create("Sun");
    sun->SetEulerAngles({50, 30, 0});
    const Ref<Light> light = sun->Add<Light>();
    light->SetShadows(LightShadows::Hard);
    light->SetIntensity(0.6F);
    const Ref<SceneObject> camera = SceneObject::Create("Camera");
    camera->SetPosition({0, 3.5F, -6});
    camera->LookAt({0, 1.4F, 0});
    camera->Add<Camera>();
  });
  EXPECT_EQ(difference, "");
}

TEST(SkinnedMeshRenderer, PrefersTheCharacterReflectionToTheCustomReflection) {
  PictureApplication application;
  const Ref<SceneObject> finger = CreateFinger(CreateAsset<Mesh>("finger"));
  // Full reflectivity, so that the pixel shows the colour of the surroundings.
  finger->Get<SkinnedMeshRenderer>()->GetMaterial()->SetFloat(
      Shader::GetPropertyId("_Reflectivity"), 1);
  const Ref<SceneObject> camera = SceneObject::Create("Camera");
  camera->SetPosition({0, 1.5F, -4});
  camera->Add<Camera>();
  // All sides have the same single pixel, so the direction of the reflection does not matter.
  const auto surround = [](const Color32& color) {
    const auto sides = CreateAsset<Cubemap>("sides", 1);
    for (int side = 0; side < 6; side++) sides->SetLayer(side, std::array{color});
    return sides;
  };
  RenderSettings& settings = RenderSettings::Get();
  settings.Reflection = ReflectionMode::Custom;
  settings.CustomReflection = surround({0, 0, 255});
  // Row 90, column 160 of a picture that is 320 wide. Each call takes a new picture, so it shows
  // the settings of that moment.
  const auto get_color = [&] { return application.TakePicture().Pixels[90 * 320 + 160]; };
  EXPECT_EQ(get_color(), Color32(0, 0, 255));
  settings.CharacterReflection = surround({255, 0, 0});
  // The custom reflection is still set, so red shows that the character's one wins.
  EXPECT_EQ(get_color(), Color32(255, 0, 0));
}

}  // namespace
}  // namespace Pellix
