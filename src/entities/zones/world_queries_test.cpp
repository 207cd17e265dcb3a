/*
 * Checks which positions and entities count as inside a collision volume, how volumes are built
 * from content rows, and what rays hit. The first tests ask the volumes themselves, made by hand
 * or by the factory. The others place entities with colliders in a `TestWorld` and search through
 * the managers of `GameService`. Volume searches hand over their finds by callback, so the tests
 * also cover callbacks that change the world or start another search.
 */
#include "entities/zones/world_queries.h"

#include <gtest/gtest.h>

#include "content/schema/world_sheets.h"
#include "entities/characters/group_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/map_colliders.h"
#include "game/game_service.h"
#include "platform/shapes/colliders.h"
#include "testing/allocation_counter.h"
#include "testing/error_of.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr uint32_t kLayer0 = 1;
const std::vector<Vector3> kSquare = {{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}};

TEST(CollisionVolumes, KnowWhichPositionsAreInside) {
  const CollisionSphere sphere({}, 2);
  // Height 2 and radius 1. The position is the middle of the bottom, so the cylinder spans y from
  // 0 to 2.
  const CollisionCylinder cylinder({}, 2, 1);
  CollisionPrism prism({0, 5, 0}, 4, kSquare);
  // Here the position is the middle of the height: 4 high around y = 10 puts the bottom at 8. The
  // square has to move along, to x from 4 to 6, or the old place would still count as inside.
  prism.UpdatePosition({5, 10, 0});
  const CollisionSphere point({}, 0);
  struct Case {
    const char* Name;
    const ICollisionVolume& Volume;
    Vector3 Position;
    bool IsInside;
  };
  // Surfaces belong to the volume. The cylinder's top allows for a tiny rounding error, its bottom
  // for less than 0.0001. The corner case fits the bounding box, but 0.8² + 0.8² = 1.28 is beyond
  // the radius of 1.
  for (const Case& test : {
           Case{"sphere, surface", sphere, {0, 2, 0}, true},
           Case{"sphere, outside", sphere, {0, 2.001F, 0}, false},
           Case{"cylinder, bottom edge", cylinder, {1, 0, 0}, true},
           Case{"cylinder, top", cylinder, {0, 2.00004F, 0}, true},
           Case{"cylinder, below", cylinder, {0, -0.0001F, 0}, false},
           Case{"cylinder, corner of its box", cylinder, {0.8F, 0, 0.8F}, false},
           Case{"prism, bottom", prism, {5, 8, 0}, true},
           Case{"prism, below", prism, {5, 7.9F, 0}, false},
           Case{"prism, where it was", prism, {0, 10, 0}, false},
           Case{"a point", point, {}, true},
           Case{"beside a point", point, {0.01F, 0, 0}, false},
       }) {
    EXPECT_EQ(test.Volume.IsInside(test.Position), test.IsInside) << test.Name;
  }
}

TEST(CollisionVolumes, AreCreatedFromContent) {
  using Columns = VolumesColumnId;
  TestWorld world;
  const auto create = [](std::string_view id, float angle = 0) {
    return CollisionVolumeFactory::CreateCollisionVolume(id, {10, 0, 0}, angle);
  };
  // The numbers are pairs of x and z: a thin triangle that points 3 forward from its position.
  // Turned by 90 degrees it points along x, so from x = 10 it covers x = 12.
  world.AddRow("wedge", {{Columns::VolumeType, "Prism"},
                         {Columns::Height, 2.0F},
                         {Columns::PolygonVerts, std::vector<float>{-0.1F, 0, 0.1F, 0, 0, 3}}});
  EXPECT_TRUE(create("wedge")->IsInside({10, 0, 2}));
  EXPECT_TRUE(create("wedge", 90)->IsInside({12, 0, 0})) << "forward turns to the right";
  world.AddRow("ball", {{Columns::VolumeType, "sphere"}, {Columns::Radius, 1.0F}});
  EXPECT_TRUE(create("ball")->IsInside({11, 0, 0}));
  // No points at all, two points, which enclose nothing, and an odd count, which leaves an x
  // without its z.
  for (const size_t count : {0, 4, 7}) {
    world.AddRow("bad", {{Columns::VolumeType, "Prism"},
                         {Columns::PolygonVerts, std::vector<float>(count, 1)}});
    EXPECT_EQ(ErrorOf([&] { create("bad"); }),
              "Creating the prism bad failed, vert input is wrong");
  }
  // A missing row is no exception: its type reads as Unknown, which gives null and an error in the
  // log.
  EXPECT_EQ(create("missing"), nullptr);
  EXPECT_EQ(world.GetErrors().back(), "Volume type Unknown not implemented");
}

class WorldQueries : public testing::Test {
 protected:
  Entity& Add(const Vector3& position, float radius = 0.5F) {
    Entity& entity = world_.AddBody(position);
    TestWorld::AddCollider(entity, radius);
    return entity;
  }
  // Keeps the order in which the callback gets the entities, and would show duplicates.
  std::vector<Entity*> FindIn(ICollisionVolume& volume) {
    std::vector<Entity*> found;
    volumes_.GetAndProcessCollidingEntities(volume, kLayer0,
                                            [&](Entity& e) { found.push_back(&e); });
    return found;
  }

  // Members are initialised in this order, so the world exists before the references below look up
  // their managers.
  TestWorld world_;
  VolumesManager& volumes_ = *GameService::Get().VolumesManager;
  IntersectionManager& rays_ = *GameService::Get().IntersectionManager;
};

TEST_F(WorldQueries, FindEachEntityInAVolumeOnce) {
  Entity& inside = Add({0.5F, 0, 0});
  // A second collider on the same entity, which must not make it appear twice.
  TestWorld::AddCollider(inside, 0.7F);
  // Its collider reaches from 1.3 down to 0.8, into each volume of size 1, while its position
  // stays outside. That tells the sphere's rule from the one of cylinder and prism.
  Entity& at_the_edge = Add({1.3F, 0, 0});
  Add({5, 0, 0});
  // A collider without an entity, which the search has to skip.
  SceneObject::Create("rock")->Add<SphereCollider>();
  CollisionSphere sphere({}, 1);
  CollisionCylinder cylinder({}, 1, 1);
  CollisionPrism prism({}, 1, kSquare);
  EXPECT_EQ(FindIn(sphere), (std::vector{&inside, &at_the_edge})) << "by their colliders";
  EXPECT_EQ(FindIn(cylinder), std::vector{&inside}) << "by where they stand";
  EXPECT_EQ(FindIn(prism), std::vector{&inside});
}

TEST_F(WorldQueries, TheirCallbacksCanAddAndDestroyEntities) {
  Entity& first = Add({});
  Entity& second = Add({});
  CollisionSphere sphere({}, 1);
  int calls = 0;
  // Both entities are in the sphere when the search starts. The destroyed one must not be visited
  // any more, and the one added meanwhile must not be visited yet, so one call remains.
  volumes_.GetAndProcessCollidingEntities(sphere, kLayer0, [&](Entity& entity) {
    EXPECT_EQ(&entity, &first);
    world_.Destroy(second);
    Add({});
    calls++;
  });
  EXPECT_EQ(calls, 1);
  // A search inside the callback of another is an error.
  EXPECT_EQ(ErrorOf([&] {
              volumes_.GetAndProcessCollidingEntities(sphere, kLayer0,
                                                      [&](Entity&) { FindIn(sphere); });
            }),
            "Cannot double-acquire colliding entities");
  // The failed search must not block later ones. It finds the first entity and the one that the
  // callback added.
  EXPECT_EQ(FindIn(sphere).size(), 2U);
}

TEST_F(WorldQueries, RaysPassThroughExcludedEntities) {
  Entity& friendly = Add({0, 0, 2});
  const auto cast = [&](auto&& condition) {
    return rays_.Raycast({}, Vector3::Forward(), 100, kLayer0, condition);
  };
  const auto anybody = [](Entity&) { return true; };
  const auto nobody = [](Entity&) { return false; };
  // The condition says whether an entity stops the ray. With the only entity refused, nothing is
  // hit.
  EXPECT_EQ(cast(nobody), std::nullopt);
  const Ref<SceneObject> wall = SceneObject::Create("wall");
  wall->SetPosition({0, 0, 5});
  wall->Add<BoxCollider>();
  EXPECT_EQ(IntersectionManager::GetEntity(*cast(anybody)), &friendly);
  // The wall is no entity, so the condition has no say about it, and the ray reaches it through
  // the refused entity.
  EXPECT_EQ(cast(nobody)->Collider->GetObject(), wall);
}

TEST_F(WorldQueries, FindAllEntitiesOnARay) {
  // Added from far to near, so that hits in order of creation would start with the farthest. The
  // nearest sphere is at 1 with radius 0.1, hence the distance of 0.9.
  for (int i = 40; i > 0; i--) Add({0, 0, static_cast<float>(i)}, 0.1F);
  const auto hits = rays_.GetAllRaycastResults({}, Vector3::Forward(), 100, kLayer0);
  ASSERT_EQ(hits.size(), 40U);
  EXPECT_NEAR(hits[0].Distance, 0.9F, 1e-5F);
}

TEST_F(WorldQueries, NeedNoMemoryAllocationsAfterTheFirstUse) {
  for (int i = 0; i < 20; i++) Add({0, 0, static_cast<float>(i)});
  CollisionSphere sphere({}, 5);
  int found = 0;
  const auto query = [&] {
    volumes_.GetAndProcessCollidingEntities(sphere, kLayer0, [&](Entity&) { found++; });
    // Refusing everybody makes the ray deal with all 20 entities instead of ending at the first.
    rays_.Raycast({0, 0, -2}, Vector3::Forward(), 100, kLayer0, [](Entity&) { return false; });
  };
  // The first run may allocate; counting starts after it.
  query();
  const AllocationCounter allocations;
  query();
  EXPECT_EQ(allocations.GetCount(), 0);
  // The colliders at z = 0 to 5 touch the sphere, since the one at 5 begins at 4.5 and the next
  // only at 5.5. That makes 6 for each of the two runs.
  EXPECT_EQ(found, 12);
}

TEST_F(WorldQueries, MapCollidersAreDestroyedWithTheirManager) {
  auto colliders = std::make_unique<ColliderManager>();
  const EntityHandle wall(&Add({}));
  colliders->Add(*wall.Get());
  colliders.reset();
  EXPECT_FALSE(wall);
}

// The direction of the relationship matters. `hostile` has the source's group as an enemy and is
// found; `hated` is only an enemy in the source's eyes and is not. The source stands in the volume
// too, but doesn't find itself.
TEST(VolumeQueries, FindOnlyEntitiesThatCountTheSourceAsAnEnemy) {
  TestWorld world;
  Entity& source = world.AddCharacter({});
  Entity& hostile = world.AddCharacter({});
  Entity& hated = world.AddCharacter({});
  for (Entity* entity : {&source, &hostile, &hated}) TestWorld::AddCollider(*entity, 1);
  source.Get<GroupComponent>()->AddMembership("cats");
  source.Get<GroupComponent>()->AddRelationship(GroupRelationship::RelationshipEnemy, "mice");
  hostile.Get<GroupComponent>()->AddRelationship(GroupRelationship::RelationshipEnemy, "cats");
  hated.Get<GroupComponent>()->AddMembership("mice");
  CollisionSphere volume({}, 1);
  std::vector<Entity*> found;
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      volume, 1, source, [&](Entity& entity) { found.push_back(&entity); });
  EXPECT_EQ(found, std::vector{&hostile});
}

TEST(VolumeQueries, FindNothingInAVolumeWithoutSize) {
  TestWorld world;
  TestWorld::AddCollider(world.AddBody({1, 0, 0}), 0.5F);
  // Three points in a row, at x = 0, 1 and 2: enough for a prism, but without an area. The line
  // runs right through the body at x = 1.
  const std::vector<float> line = {0, 0, 1, 0, 2, 0};
  // NaN needs its own case because every ordered comparison with it is false, so a test for `size
  // <= 0` lets it pass.
  for (const float size : {0.0F, -5.0F, std::numeric_limits<float>::quiet_NaN()}) {
    for (const char* type : {"Sphere", "Cylinder", "Prism"}) {
      TestWorld::AddRow("flat", {{VolumesColumnId::VolumeType, type},
                                 {VolumesColumnId::Radius, size},
                                 {VolumesColumnId::Height, size},
                                 {VolumesColumnId::PolygonVerts, line}});
      const auto volume = CollisionVolumeFactory::CreateCollisionVolume("flat", {}, 0);
      GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
          *volume, 1, [&](Entity&) { ADD_FAILURE() << type << " of " << size; });
    }
  }
}

}  // namespace
}  // namespace Vantor
