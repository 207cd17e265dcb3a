/*
 * Compares moving and reading scene objects with the bare matrix products for the same layout.
 * Both benchmarks hold `kObjects` items in pairs of parent and child, and in each pass they shift
 * all positions before they read the world origins. The ratio shows what the scene objects add to
 * the arithmetic.
 */
#include <vector>

#include "compare.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"

namespace Pellix {
namespace {

constexpr int kObjects = 10'000;

/// Objects in pairs, so that each move reaches a child as well.
void MoveAndReadTransforms(benchmark::State& state) {
  Application application({});
  std::vector<Ref<SceneObject>> objects;
  for (int i = 0; i < kObjects; i++) {
    objects.push_back(SceneObject::Create("object"));
    // Object 0 is a root and 1 its child, 2 a root and 3 its child, which gives 5,000 pairs.
    if (i % 2 == 1) objects[i]->SetParent(objects[i - 1]);
  }
  float x = 0;
  for ([[maybe_unused]] const auto _ : state) {
    x += 0.01F;
    for (const Ref<SceneObject>& object : objects) object->SetLocalPosition({x, 1, 2});
    for (const Ref<SceneObject>& object : objects) {
      benchmark::DoNotOptimize(object->GetWorld().Origin);
    }
  }
}

void MultiplyMatrices(benchmark::State& state) {
  struct Object {
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale = Vector3::One();
    Affine World;
  };
  std::vector<Object> objects(kObjects);
  float x = 0;
  for ([[maybe_unused]] const auto _ : state) {
    x += 0.01F;
    for (Object& object : objects) object.Position = {x, 1, 2};
    for (size_t i = 0; i < objects.size(); i++) {
      Object& object = objects[i];
      object.World = Affine::Place(object.Position, object.Rotation, object.Scale);
      // The parent at `i - 1` already has its matrix of this pass, because the loop goes upward.
      // In another order, the child would use the parent's old place.
      if (i % 2 == 1) object.World = objects[i - 1].World * object.World;
      benchmark::DoNotOptimize(object.World.Origin);
    }
  }
}

}  // namespace

void RegisterPlatformBenchmarks() {
  Compare("10,000 transforms moved and read", MoveAndReadTransforms, "plain matrix products",
          MultiplyMatrices);
}

}  // namespace Pellix
