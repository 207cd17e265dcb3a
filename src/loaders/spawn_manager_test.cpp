/*
 * Checks that a dynamic object may be despawned from inside its own creation event, and that arena
 * maps leave the follow camera free space behind the start positions.
 */
#include "loaders/spawn_manager.h"

#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "content/configs/constants.h"
#include "entities/entity_create_info.h"
#include "entities/map/sim_map.h"
#include "entities/zones/action_points.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/shapes/shapes.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(SpawnManager, AllowsRemovingAnObjectDuringItsSpawnEvent) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  SpawnManager& spawner = GameService::Get().SpawnManager.Create();
  spawner.Initialize();
  EventObservers events;
  // Despawns the object as soon as its creation is announced, so observers called later meet an
  // entity whose components may be gone.
  events.OnSim(EventId::DynamicObjectCreated,
               [&](const EntityCreateInfo& info) { spawner.DespawnDynamicObject(*info.Entity); });
  ASSERT_TRUE(spawner.SpawnDynamicObject("obj_tollbooth", "", {}, {}, nullptr));
  // Errors may show up only in later steps, so the log is checked after five of them.
  world.Step(5);
  EXPECT_TRUE(world.GetErrors().empty());
}

TEST(ArenaMaps, HaveRoomForTheCameraBehindEachStartPosition) {
  for (const char* uid : {"map_quay", "vexpvp1"}) {
    TestWorld world(uid, {});
    TestWorld::LoadSampleScriptsAndTrees();
    SimMap& map = TestWorld::GetMap();
    // The map's own objects are added before the rays are cast, since they could stand in the
    // camera's way as well.
    for (const auto& object : map.GetDynamicObjectManager().TakeSpawnData()) {
      TestWorld::AddObject(object.Uid, object.Position);
    }
    const uint32_t walls =
        CameraLayer::ToMask(CameraLayer::GetSimLayer(), CameraLayer::STATICENVIRONMENT);
    for (const char* start : {"team_a_1", "team_a_2", "team_b_1", "team_b_2"}) {
      const ActionPoint& point = *map.GetActionPointManager().Find(start);
      RayHit hit;
      // The ray starts above the point and runs against its facing direction for
      // CAM_FOLLOW_DISTANCE, so a hit means that something blocks the camera.
      EXPECT_FALSE(Shapes::CastNearest(
          point.GetPosition() + Vector3::Up(), point.GetRotation() * -Vector3::Forward(),
          GameUtils::GetGameConstantAsFloat(Constants::CAM_FOLLOW_DISTANCE), walls, hit))
          << uid << " " << start;
    }
  }
}

}  // namespace
}  // namespace Vantor
