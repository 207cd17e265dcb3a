/*
 * Packs small bundles in memory, reads them back and checks what becomes of the content:
 * blueprints with their components and references, textures, and damaged records. WriteCrate puts
 * a blueprint beside the mesh and material that it names, so reading the crate also has to resolve
 * names within the bundle. Faulty settings and pictures still yield an object, so those tests also
 * collect the console lines to see that the fault was reported. The last two tests skip the bundle
 * and hand raw record bytes straight to the readers.
 */
#include "platform/blueprints/blueprint.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "platform/animation/animator_controller.h"
#include "platform/audio/audio_clip.h"
#include "platform/blueprints/asset_reader.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/rendering/cube.h"
#include "platform/rendering/material_source.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "platform/shapes/colliders.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

/// The bytes of a bundle with a crate, its mesh and its material.
Bytes WriteCrate(const std::vector<Blueprint::Part>& more_parts = {}) {
  Blueprint crate;
  // Parent is an index into Nodes: the lid hangs below node 0 and the handle below node 1, which
  // gives the handle the path "lid/handle" under the crate.
  crate.Nodes = {{.Name = "crate",
                  .Layer = 9,
                  .Parts = {{"MeshFilter", {{"Mesh", "box"}}},
                            {"MeshRenderer", {{"Materials", "wood"}, {"SortingOrder", "3"}}},
                            {"BoxCollider", {{"Size", "1 2 3"}, {"Enabled", "false"}}}}},
                 {.Name = "lid", .Parent = 0, .Position = {0, 1, 0}, .Angles = {0, 90, 0}},
                 {.Name = "handle", .Parent = 1, .IsActive = false, .Position = {1, 0, 0}}};
  // The parts above are valid, so complaints on the console can come only from those added here,
  // in the caller's order.
  for (const Blueprint::Part& part : more_parts) crate.Nodes[0].Parts.push_back(part);
  BundleWriter writer;
  writer.Add("crate", ToRecordBytes(crate), AssetKind::Blueprint);
  writer.Add("box", ToRecordBytes(*GetCubeMesh()), AssetKind::Mesh);
  writer.Add("wood", ToRecordBytes(MaterialSource{"Pellix/Lit", {}}), AssetKind::Material);
  return writer.Write();
}

TEST(Blueprint, CopiesOutliveTheBundle) {
  TestApplication application;
  const Ref<Bundle> bundle = Bundle::OpenBytes(WriteCrate(), "test");
  const auto blueprint = As<SceneObject>(bundle->ReadNow("crate"));
  ASSERT_TRUE(blueprint);
  // The object in the bundle lies outside the scene and so doesn't count as active; the checks
  // below use a copy.
  EXPECT_FALSE(blueprint->IsActiveInHierarchy());

  const Ref<SceneObject> crate = SceneObject::Copy(blueprint);
  EXPECT_EQ(crate->GetLayer(), 9);
  EXPECT_EQ(crate->Get<BoxCollider>()->GetSize(), (Vector3{1, 2, 3}));
  EXPECT_FALSE(crate->Get<BoxCollider>()->IsEnabled());
  EXPECT_EQ(crate->Get<MeshRenderer>()->GetSortingOrder(), 3);
  const Ref<SceneObject> handle = crate->FindChild("lid/handle");
  EXPECT_FALSE(handle->IsActive());
  // The lid's turn of 90 degrees about the y axis takes the handle's own (1, 0, 0) to (0, 0, -1).
  // Adding the lid's (0, 1, 0) gives (0, 1, -1).
  EXPECT_EQ(handle->GetPosition(), (Vector3{0, 1, -1}));

  const Ref<Mesh> mesh = crate->Get<MeshFilter>()->GetSharedMesh();
  // A cube has 6 faces with 4 corners each, which are not shared between faces: 6 * 4 = 24.
  EXPECT_EQ(mesh->GetVertices().size(), 24U);
  const Ref<Material> own_material = crate->Get<MeshRenderer>()->GetMaterial();
  // Ends the blueprint, but the closed bundle has to keep the mesh while the copied crate shows
  // it. The step gives the bundle an occasion to be freed too early.
  bundle->Destroy();
  application.Step();
  EXPECT_FALSE(blueprint);
  EXPECT_TRUE(mesh) << "the scene shows it";
  Destroy(crate);
  application.Step();
  application.Step();
  EXPECT_FALSE(mesh);
  EXPECT_FALSE(own_material);
}

TEST(Blueprint, ReportsUnknownComponentsAndInvalidSettings) {
  TestApplication application;
  const Ref<Bundle> bundle = Bundle::OpenBytes(
      WriteCrate({{"Wings", {}},
                  {"SphereCollider", {{"Radius", "big"}, {"Mood", "good"}}},
                  {"SkinnedMeshRenderer", {{"Mesh", "wood"}, {"Materials", "wood, brass"}}}}),
      "test");
  std::vector<std::string> lines;
  // Subscribed before the blueprint is read, because its settings are applied, and complaints
  // written, during ReadNow.
  const Subscription console = Console::Subscribe(
      [&](const std::string& text, const std::string&, ConsoleType) { lines.push_back(text); });
  const auto blueprint = As<SceneObject>(bundle->ReadNow("crate"));
  ASSERT_TRUE(blueprint);
  // "big" is not a number, so the setting is not applied and the radius stays as it is in a new
  // collider.
  EXPECT_EQ(blueprint->Get<SphereCollider>()->GetRadius(), 0.5F);
  const auto materials = blueprint->Get<SkinnedMeshRenderer>()->GetSharedMaterials();
  // A list is set even if an entry is invalid: "brass" names nothing and leaves a null in its
  // place, so that "wood" keeps its index.
  ASSERT_EQ(materials.size(), 2U);
  EXPECT_EQ(materials[0]->GetName(), "wood");
  EXPECT_EQ(materials[1], nullptr);
  // The lines follow the order of parts and settings. "wood" does exist, but it is a material and
  // so the cast to a mesh gives null.
  EXPECT_EQ(lines, (std::vector<std::string>{
                       "crate: no component is called Wings",
                       "crate: SphereCollider cannot have \"big\" as Radius",
                       "crate: SphereCollider has no Mood",
                       "crate: SkinnedMeshRenderer cannot have \"wood\" as Mesh",
                       "crate: SkinnedMeshRenderer cannot have \"wood, brass\" as Materials"}));
}

TEST(Bundle, ReadsEveryTextureTypeAndReplacesDamagedTextures) {
  // A cube map has its six square faces in one column: at a width of 3 it needs 6 * 3 = 18 rows,
  // and 17 cannot be divided that way.
  const struct {
    AssetKind Kind;
    int Height;  // Of a picture 3 pixels wide; 0 for a file that isn't a picture.
    TextureShape Shape;
    bool IsSound;
  } kCases[] = {{AssetKind::Texture, 5, TextureShape::Flat, true},
                {AssetKind::Texture, 0, TextureShape::Flat, false},
                {AssetKind::Cubemap, 18, TextureShape::Cube, true},
                {AssetKind::Cubemap, 17, TextureShape::Cube, false},
                {AssetKind::Texture3D, 9, TextureShape::Volume, true},
                {AssetKind::Texture3D, 0, TextureShape::Volume, false}};
  TestApplication application;
  for (const auto& [kind, height, shape, is_sound] : kCases) {
    SCOPED_TRACE(EnumTable<AssetKind>::GetName(kind) + " " + std::to_string(height));
    std::vector<std::string> lines;
    const Subscription console = Console::Subscribe(
        [&](const std::string& line, const std::string&, ConsoleType) { lines.push_back(line); });
    Picture picture = {3, height, std::vector<Color32>(static_cast<size_t>(3 * height))};
    // Only the last pixel is marked. Finding it in the last corner of the last layer shows that
    // size, layers and row order were all taken over correctly.
    if (height > 0) picture.Pixels.back() = {1, 2, 3};
    BundleWriter writer;
    // The bad bytes are packed like any others, so the bundle opens and the fault shows only when
    // the picture is decoded.
    writer.Add("sky", height > 0 ? picture.ToPng() : ToBytes("no picture"), kind);
    // The handle to the bundle is a temporary, but the bundle stays open without it, and so does
    // the texture that it owns.
    const auto texture =
        As<PixelTexture>(Bundle::OpenBytes(writer.Write(), "test")->ReadNow("sky"));
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->GetShape(), shape);
    EXPECT_EQ(texture->GetPixel(texture->GetWidth() - 1, texture->GetHeight() - 1,
                                texture->GetLayerCount() - 1),
              is_sound ? Color32(1, 2, 3) : Color32(255, 0, 255));
    EXPECT_EQ(std::ranges::count(lines, "Not a sound picture: sky"), is_sound ? 0 : 1);
  }
}

TEST(Blueprint, AFalseListLengthCausesNoLargeAllocation) {
  // The length claims 1048576 entries, and just as many bytes follow it. An entry takes more than
  // one byte, as a text alone needs 4 for its length, so TakeRecord must throw before it resizes
  // the list.
  const uint32_t count = 1 << 20;
  Bytes zeros(sizeof count + count);
  std::memcpy(zeros.data(), &count, sizeof count);
  Blueprint blueprint;
  // Counting starts after the input exists, so that only the allocations of reading are measured.
  const AllocationCounter allocations;
  EXPECT_THROW(ReadRecord(zeros, blueprint), RecordError);
  EXPECT_LT(allocations.GetBytes(), zeros.size());
}

TEST(Blueprint, ReadingDamagedBytesNeverCrashes) {
  TestApplication application;
  AnimatorController controller("steps");
  controller.Parameters = {{"Speed"}};
  controller.Layers = {{.States = {{.Name = "stand"}, {.Name = "walk", .TimeParameter = 0}},
                        .Transitions = {{.From = 0, .To = 1, .Conditions = {{0}}}}}};
  Blueprint tree;
  tree.Nodes = {{.Name = "root", .Parts = {{"MeshFilter", {{"Mesh", ""}}}}}, {.Name = "leaf"}};
  AudioClip beep("beep");
  beep.Samples = {1, 2, 3};
  const std::pair<AssetKind, Bytes> kSound[] = {
      {AssetKind::AudioClip, ToRecordBytes(beep)},
      {AssetKind::Blueprint, ToRecordBytes(tree)},
      {AssetKind::Mesh, ToRecordBytes(*GetCubeMesh())},
      {AssetKind::AnimatorController, ToRecordBytes(controller)}};
  // The fixed seed gives the same damage in each run, so a failure can be repeated.
  std::mt19937 random(1);
  int damaged_count = 0;
  for (const auto& [kind, sound] : kSound) {
    for (int i = 0; i < 300; i++) {
      Bytes damaged = sound;
      damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
      // Every third record also loses at least its last byte, as the remainder is at most the size
      // less one. That makes 100 of 300 for each kind, or 400 in all.
      if (i % 3 == 0) damaged.resize(random() % damaged.size());
      const auto asset =
          ReadAsset(kind, "asset", damaged, [](std::string_view) { return nullptr; });
      damaged_count += asset ? 0 : 1;
    }
  }
  // The 400 shortened records alone don't suffice: at least one with merely a changed byte must be
  // refused as well.
  EXPECT_GT(damaged_count, 400) << "none that is cut short can be read";
}

}  // namespace
}  // namespace Pellix
