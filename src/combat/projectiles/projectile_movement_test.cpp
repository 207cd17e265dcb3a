/*
 * Steps projectile movements through courses and compares the resulting positions and the hit and
 * end flags with expected values. The first test runs a table of straight, arc and boomerang
 * flights and feeds the returned position into the next step. The second checks the movement made
 * for the view, whose first step must not advance it.
 */
#include "combat/projectiles/projectile_movement.h"

#include <gtest/gtest.h>

#include "combat/projectiles/projectile_info.h"
#include "content/schema/world_sheets.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

// At speed 10, a distance of 10 takes one second, which is eight steps. The boomerangs need
// sixteen, because they hit at the far end in step 8 and then fly back.
TEST(ProjectileMovement, FollowsItsPathAndHitsOnce) {
  const TestWorld world;
  TestWorld::AddRow("shot", {{ProjectilesColumnId::ProjectileSpeed, 10.0F}});
  using enum ProjectileMovementType;
  const struct {
    const char* Name;
    ProjectileMovementType Type;
    float ArcHeight;
    Vector3 Start, End;
    /// The step in which `Position` is reached. Each step takes an eighth of a second.
    int Step;
    // In "bow downward", step 2 is a quarter of the flight, so the height is 6 + 12 * 0.25 - 18 *
    // 0.25 * 0.25 = 7.875.
    Vector3 Position;
    int HitStep, LastStep;
  } kCases[] = {
      {"straight", Linear, 0, {}, {0, 0, 10}, 4, {0, 0, 5}, 8, 8},
      {"near enough", Linear, 0, {}, {0, 0, 3.3F}, 2, {0, 0, 3.3F}, 2, 2},
      {"beyond", Linear, 0, {}, {0, 0, 0.2F}, 1, {0, 0, 0.2F}, 1, 1},
      {"level bow", Arc, 3, {}, {0, 0, 10}, 4, {0, 3, 5}, 8, 8},
      // This projectile flies along a parabola from height 6 to height 0. Its highest point is at
      // height 8.
      {"bow downward", Arc, 2, {0, 6, 0}, {0, 0, 8}, 2, {0, 7.875F, 2}, 8, 8},
      {"bow straight down", Arc, 3, {0, 10, 0}, {}, 4, {0, 5, 0}, 8, 8},
      {"bow to nowhere", Arc, 3, {1, 1, 1}, {1, 1, 1}, 1, {1, 1, 1}, 1, 1},
      {"sagging bow", Arc, -1, {0, 6, 0}, {0, 0, 8}, 8, {0, 0, 8}, 8, 8},
      {"boomerang out", Ellipsoid, 0, {}, {0, 0, 10}, 4, {1, 0, 5}, 8, 16},
      {"boomerang back", Ellipsoid, 0, {}, {0, 0, 10}, 12, {-1, 0, 5}, 8, 16},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.Name);
    ProjectileInfo info("shot");
    info.MovementType = test.Type;
    info.ArcHeight = test.ArcHeight;
    ProjectileCourse course;
    course.Begin(info, test.Start, test.End);
    ProjectileMovement movement(info, false);
    ProjectileMovement::Step at = {test.Start, {}};
    for (int step = 1; step <= test.LastStep; step++) {
      at = movement.UpdatePosition(at.Position, course, {test.End}, 0.125F);
      // In "bow to nowhere" the start equals the end, so a division by the distance would show up
      // here.
      EXPECT_TRUE(IsFinite(at.Position));
      // Steps other than `test.Step` compare 0 and pass.
      EXPECT_LT(step == test.Step ? Length(at.Position - test.Position) : 0, 1e-4);
      EXPECT_EQ(at.HasHit, step == test.HitStep) << step;
      EXPECT_EQ(at.IsOver, step == test.LastStep) << step;
    }
  }
}

TEST(ProjectileMovement, TheVisibleProjectileStartsOneFrameAfterTheSimulatedOne) {
  const TestWorld world;
  TestWorld::AddRow("shot", {{ProjectilesColumnId::ProjectileSpeed, 1000.0F},
                             {ProjectilesColumnId::MovementType, std::string("Arc")}});
  const ProjectileInfo info("shot");
  ProjectileCourse course;
  course.Begin(info, {}, {0, 0, 1000});
  ProjectileMovement movement(info, true);
  for (const auto& [dt, z] : {std::pair(0.5F, 0), {0.0164F, 16}, {0.0176F, 34}}) {
    // The first step stays at 0 although it lasts half a second. After it, 16.4 ms lead to 16, and
    // 16.4 + 17.6 = 34 ms lead to 34.
    EXPECT_NEAR(movement.UpdatePosition({}, course, {}, dt).Position.Z, z, 1e-3);
  }
}

}  // namespace
}  // namespace Vantor
