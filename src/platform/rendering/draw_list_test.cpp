/*
 * Checks the order in which a draw list returns its items, and which objects it lets through for a
 * camera. The lists are filled by hand with `Add`, without drawables or a back end call, so that
 * only the sort keys and the visibility test matter.
 */
#include "platform/rendering/draw_list.h"

#include <gtest/gtest.h>

#include "platform/rendering/camera.h"
#include "platform/rendering/cube.h"
#include "platform/rendering/material.h"
#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

// Gives each material a shader of its own whose queue is the only setting changed, since the list
// takes the queue from the shader.
Ref<Material> CreateMaterial(DrawQueue queue) {
  ShaderSource source;
  source.Queue = queue;
  return CreateAsset<Material>(CreateAsset<Shader>("test", source));
}

TEST(DrawList, DrawsOpaqueObjectsThenTheSkyThenTransparentObjects) {
  TestApplication application;
  const Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  const Ref<Mesh> mesh = GetCubeMesh();
  const Ref<Material> wood = CreateMaterial(DrawQueue::Opaque);
  const Ref<Material> stone = CreateMaterial(DrawQueue::Opaque);
  const Ref<Material> sky = CreateMaterial(DrawQueue::Sky);
  const Ref<Material> glass = CreateMaterial(DrawQueue::Transparent);
  struct Case {
    const char* Name;
    Ref<Material> Surface;
    DrawOrder Order;
  };
  // In the expected drawing order. The items are added in reverse.
  const Case cases[] = {
      {"wood", wood, {0, 0, 9}},
      {"more wood", wood, {0, 0, 1}},
      {"stone", stone, {0, 0, 5}},
      {"sky", sky, {}},
      {"a layer behind", glass, {-1, 5, 1}},
      {"an order behind", glass, {0, -3, 1}},
      {"far", glass, {0, 0, 20}},
      {"near", glass, {0, 0, 0.5F}},
      {"behind the eye", glass, {0, 0, -2}},
      {"an order in front", glass, {0, 3, 100}},
      {"a layer in front", glass, {1, -100'000, 100}},
  };
  // Shared by all items, which keep a pointer to it; the place has no part in the sort key.
  const Affine place;
  DrawList list;
  list.Begin(*camera);
  for (int i = std::size(cases) - 1; i >= 0; i--) {
    // The sub-mesh is the index of the case, which lets the loop below recognise each item. The
    // order of -100'000 is clamped to -32'768, but the layer stands in higher bits and still puts
    // that item last.
    list.Add(
        {.Geometry = mesh.Get(), .SubMesh = i, .Surface = cases[i].Surface.Get(), .Place = &place},
        cases[i].Order);
  }
  std::vector<const Material*> surfaces;
  int next = 0;
  for (const DrawItem& item : list.Sort()) {
    // Opaque things of the same material may stand in any order.
    if (next < 2) {
      EXPECT_EQ(item.Surface, wood.Get());
    } else {
      // Stone is expected third, after both wooden items. This rests on wood having the lower
      // material number, as that number leads the key of opaque things.
      EXPECT_EQ(item.SubMesh, next) << cases[item.SubMesh].Name << " for " << cases[next].Name;
    }
    next++;
  }
  EXPECT_EQ(next, 11);
}

TEST(DrawList, GroupsEqualSubMeshesForShadows) {
  TestApplication application;
  const Mesh mesh;
  DrawList list;
  list.BeginShadows(*SceneObject::Create("camera")->Add<Camera>(), {});
  // Without a material an item counts as opaque, so the shadow list keeps it. The keys then differ
  // only in the sub-mesh, and 0, 1, 0, 1 must become 0, 0, 1, 1.
  for (const int part : {0, 1, 0, 1}) list.Add({.Geometry = &mesh, .SubMesh = part});
  EXPECT_TRUE(std::ranges::is_sorted(list.Sort(), {}, &DrawItem::SubMesh));
}

TEST(DrawList, ShowsOnlyWhatIsInViewAndOnAVisibleLayer) {
  TestApplication application;
  const Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  camera->SetCullingMask(1 << 9 | 1 << 5);
  std::array<float, 32> distances = {};
  distances[9] = 20;
  camera->SetLayerCullDistances(distances);
  DrawList list;
  list.Begin(*camera);
  struct Case {
    const char* Name;
    int Layer;
    Vector3 Position;
    bool IsShown;
  };
  // The limit applies to the nearest point of a sphere around the bounds. Half sizes of 2 give a
  // radius of about 3.46, so at 25 the object begins at 21.5, past the 20 of layer 9. Layer 5 has
  // a distance of 0, which means no limit of its own.
  for (const Case& c : {
           Case{"ahead", 9, {0, 0, 10}, true},
           Case{"on a layer that is masked out", 0, {0, 0, 10}, false},
           Case{"behind", 9, {0, 0, -10}, false},
           Case{"half out of the picture", 9, {12, 0, 10}, true},
           Case{"out of the picture", 9, {15, 0, 10}, false},
           Case{"further than its layer is drawn", 9, {0, 0, 25}, false},
           Case{"as far, on another layer", 5, {0, 0, 25}, true},
       }) {
    EXPECT_EQ(list.Shows(c.Layer, {c.Position, {2, 2, 2}}), c.IsShown) << c.Name;
  }
}

}  // namespace
}  // namespace Pellix
