#include "loaders/spawn_manager.h"

#include <gtest/gtest.h>

#include "entities/entity_create_info.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(SpawnManager, AllowsRemovingAnObjectDuringItsSpawnEvent) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  SpawnManager& spawner = GameService::Get().SpawnManager.Create();
  spawner.Initialize();
  EventObservers events;
  events.OnSim(EventId::DynamicObjectCreated,
               [&](const EntityCreateInfo& info) { spawner.DespawnDynamicObject(*info.Entity); });
  ASSERT_TRUE(spawner.SpawnDynamicObject("obj_tollbooth", "", {}, {}, nullptr));
  world.Step(5);
  EXPECT_TRUE(world.GetErrors().empty());
}

}  // namespace
}  // namespace Vantor
