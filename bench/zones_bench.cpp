/*
 * Measures searches for bodies within a volume, and steps of a world with trigger zones. Crowd
 * sets up the same bodies for both searches, and both use the same cylinder. FindColliders stops
 * at the colliders, while FindEntities goes on to the entities, so comparing them shows what that
 * further work costs.
 */
#include <vector>

#include "compare.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "platform/shapes/shapes.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr uint32_t kLayer0 = 1;

/// 200 bodies in rows of 20, each with three colliders as limbs.
class Crowd : public TestWorld {
 public:
  Crowd() {
    for (int i = 0; i < 200; i++) {
      // Body 45 stands at x = 5 and z = 2. The crowd covers x from 0 to 19 and z from 0 to 9, so
      // the cylinder at (10, 0, 5) lies well inside.
      Entity& body = AddBody({static_cast<float>(i % 20), 0, static_cast<float>(i / 20)});
      for (const float radius : {0.3F, 0.4F, 0.5F}) AddCollider(body, radius);
    }
  }
};

/// Finds the bodies within a blast in the middle of the crowd.
void FindEntities(benchmark::State& state) {
  const Crowd crowd;
  CollisionCylinder volume({10, 0, 5}, 2, 3);
  int found = 0;
  for ([[maybe_unused]] const auto _ : state) {
    GameService::Get().VolumesManager->GetAndProcessCollidingEntities(volume, kLayer0,
                                                                      [&](Entity&) { found++; });
  }
  benchmark::DoNotOptimize(found);
}

void FindColliders(benchmark::State& state) {
  const Crowd crowd;
  const CollisionCylinder volume({10, 0, 5}, 2, 3);
  // Gets its full size before the loop, so that the search isn't charged for allocating it.
  std::vector<Ref<Collider>> colliders(VolumesManager::MAX_COLLIDERS);
  int found = 0;
  for ([[maybe_unused]] const auto _ : state) found += volume.FindColliders(kLayer0, colliders);
  benchmark::DoNotOptimize(found);
}

/// 20 characters on a map of 50 zones, each of which encloses some of them.
void StepZones(benchmark::State& state) {
  TestWorld world;
  for (int i = 0; i < 50; i++) {
    // Five zones share each of the ten places. They are 3 wide but start only 1 apart, so
    // neighbours overlap: zone 13 reaches from x = 3 to 6.
    const auto left = static_cast<float>(i % 10);
    const Vector3 corners[] = {{left, 0, 0}, {left + 3, 0, 0}, {left + 3, 0, 3}, {left, 0, 3}};
    TestWorld::GetMap().GetTriggerZoneManager().Add(std::to_string(i), corners);
  }
  // The 0.1 keeps the characters off the zones' edges, which lie at whole numbers. Character 5
  // stands at x = 2.6, within the zones that start at 0, 1 and 2, which makes 15 zones.
  for (int i = 0; i < 20; i++) world.AddCharacter({static_cast<float>(i) / 2 + 0.1F, 0, 1});
  for ([[maybe_unused]] const auto _ : state) world.Step();
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterZonesBenchmarks() {
  Compare("entities in a volume", Vantor::FindEntities, "its colliders alone",
          Vantor::FindColliders);
  Limit("a step of 20 characters on 50 zones", 100, Vantor::StepZones);
}

}  // namespace Pellix
