#include <gtest/gtest.h>

#include <cmath>

#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/motion/movement_systems.h"
#include "content/schema/combat_sheets.h"
#include "core/host/service.h"
#include "core/utils/math_utils.h"
#include "entities/asset_components.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

const Vector3 kStart;
const Vector3 kGoal = {10, 0, 0};

struct Walker {
  explicit Walker(TestWorld& world) : Body(world.AddBody(kStart)) {}

  Entity& Body;
  MovementSimComponent& Movement = *Body.Get<MovementSimComponent>();
  const LocationSimComponent& Location = *Body.Get<LocationSimComponent>();
  EventLog Arrivals{EventId::MovementDestinationReached};

  float GetX() const { return Location.GetGroundPosition().X; }
};

TEST(Movement, ItsDurationIsTheDistanceDividedByTheSpeed) {
  TestWorld world;
  Walker walker(world);
  walker.Movement.StartMovingTo(kStart, kGoal);
  world.Step(39);
  EXPECT_EQ(walker.Arrivals.GetCount(), 0);
  EXPECT_NEAR(walker.GetX(), 9.75F, 1e-5F);
  world.Step(2);
  EXPECT_EQ(walker.Arrivals.GetCount(), 1);
  EXPECT_EQ(walker.GetX(), 10);
  EXPECT_EQ(walker.Location.GetSimObject()->GetPosition(), kGoal);
  EXPECT_FALSE(walker.Movement.IsMoving());
}

TEST(Movement, StopsAtEachWaypointForTheRestOfTheStep) {
  TestWorld world;
  Walker walker(world);
  // The last entry is the first waypoint. It lies at the start, and so counts as passed.
  const Vector3 path[] = {{1, 0, 0}, {0.1F, 0, 0}, kStart};
  walker.Movement.StartFollowingPath(kStart, path, 100);
  EXPECT_EQ(walker.Arrivals.GetCount(), 1);
  world.Step(2);
  EXPECT_EQ(walker.GetX(), 0);
  world.Step();
  EXPECT_EQ(walker.GetX(), 0.1F);
  EXPECT_EQ(walker.Arrivals.GetCount(), 2);
  world.Step();
  EXPECT_NEAR(walker.GetX(), 0.35F, 1e-6F);
}

TEST(Movement, ContinuesFromItsPositionWhenTheSpeedChanges) {
  TestWorld world;
  Walker walker(world);
  walker.Movement.StartMovingTo(kStart, kGoal);
  world.Step(20);
  walker.Movement.SetBaseSpeed(0);
  EXPECT_NEAR(walker.Movement.GetPosition().X, 5, 1e-5F);
  world.Step();
  walker.Movement.SetBaseSpeed(2.5F);
  world.Step(20);
  EXPECT_NEAR(walker.GetX(), 7.5F, 1e-5F);
}

TEST(Movement, CanBeRedirectedByAnObserverOfItsArrival) {
  TestWorld world;
  Walker walker(world);
  const Vector3 path[] = {{3, 0, 0}, {2, 0, 0}, {1, 0, 0}};
  walker.Arrivals.OnSent = [&](Entity&) {
    walker.Arrivals.OnSent = {};
    walker.Movement.StartMovingTo({1, 0, 0}, {1, 0, 5});
  };
  walker.Movement.StartFollowingPath(kStart, path);
  world.Step(4);
  EXPECT_EQ(walker.Location.GetGroundPosition(), Vector3::Right());
  world.Step(40);
  EXPECT_EQ(walker.Location.GetGroundPosition(), (Vector3{1, 0, 5}));
  EXPECT_EQ(walker.Arrivals.GetCount(), 2);
}

TEST(Movement, IsEnabledOnceAllHooksAreReleased) {
  TestWorld world;
  Walker walker(world);
  EventLog changes(EventId::MovementEnabledOrDisabled);
  walker.Movement.StartMovingTo(kStart, kGoal);
  walker.Movement.HookToDisable();
  walker.Movement.HookToDisable();
  walker.Movement.UnhookToEnable();
  world.Step();
  EXPECT_EQ(walker.GetX(), 0);
  EXPECT_EQ(changes.GetCount(), 1);
  walker.Movement.UnhookToEnable();
  walker.Movement.UnhookToEnable();
  world.Step();
  EXPECT_EQ(walker.GetX(), 0.25F);
  EXPECT_EQ(changes.GetCount(), 2);
}

TEST(Movement, ReportsEachWaypointOnceWhateverThePeerSends) {
  TestWorld world;
  Walker walker(world);
  const Vector3 path[] = {{4, 0, 0}, {3, 0, 0}, {2, 0, 0}, {1, 0, 0}};
  const auto sync_with = [&](size_t waypoints_left) {
    walker.Movement.SyncWith(path[waypoints_left + 1], path[waypoints_left],
                             std::span(path, waypoints_left), 0);
  };
  walker.Movement.StartFollowingPath(kStart, path);
  world.Step(4);
  EXPECT_EQ(walker.Arrivals.GetCount(), 1);
  sync_with(0);
  EXPECT_EQ(walker.Arrivals.GetCount(), 3);
  sync_with(2);
  sync_with(2);
  world.Step(100);
  EXPECT_EQ(walker.Arrivals.GetCount(), 4);

  // The last waypoint is reported too, if the peer has arrived there.
  walker.Movement.StartMovingTo(path[0], kGoal);
  walker.Movement.SyncWith(kGoal, kGoal, {}, 0);
  EXPECT_EQ(walker.Arrivals.GetCount(), 5);
}

TEST(Movement, RefusesInvalidDestinations) {
  TestWorld world;
  Walker walker(world);
  walker.Movement.StartMovingTo(kStart, {NAN, 0, 0});
  walker.Movement.StartMovingTo(kStart, {0, INFINITY, 0});
  world.Step(2);
  EXPECT_EQ(walker.GetX(), 0);
  world.AddBody({NAN, NAN, NAN});
  EXPECT_EQ(world.GetErrors().size(), 1U);
}

TEST(Movement, BuffsChangeTheRoundedBaseSpeed) {
  TestWorld world;
  Walker walker(world);
  walker.Movement.SetBaseSpeed(4.0004F);
  EXPECT_EQ(walker.Movement.GetTotalSpeed(), 4);
  world.AddRow("slow",
               {{BuffsColumnId::Modifier, "Movement"}, {BuffsColumnId::ValueFormula, "-50"}});
  Entity& body = *walker.Movement.GetAttachedEntity();
  body.Attach<BuffSimComponent>();
  GameService::GetSim().BuffController->ApplyBuffStack({}, body, "slow");
  EXPECT_EQ(walker.Movement.GetTotalSpeed(), 2);
}

TEST(Movement, AutomationMovementViewSystemShowsTheSimulatedPosition) {
  TestWorld world;
  Walker walker(world);
  EntityAsset model;
  model.Object = SceneObject::Create("model");
  const Ref<SceneObject> shown = model.Object;
  walker.Body.Attach<PrimaryAssetComponent>().SetAsset(std::move(model));
  AutomationMovementViewSystem view;
  view.AddEntity(walker.Body);
  walker.Movement.StartMovingTo(kStart, kGoal);
  world.Step(8);
  view.OnViewFrameTime(0);
  EXPECT_EQ(shown->GetPosition(), (Vector3{2, 0, 0}));
}

TEST(VerticalMotion, AFallAcceleratesUntilTheFinalHeight) {
  TestWorld world;
  Entity& body = world.AddBody({0, 10, 0});
  auto& gravity = body.Attach<GravitySimComponent>();
  gravity.SetFinalY(0, 0, 10);
  auto& system = *Service::GetSim().GetSimSystems().GetSimSystem(SystemId::GravitySim);
  system.AddEntity(body);
  const auto height = [&] { return body.Get<LocationSimComponent>()->GetPosition().Y; };
  world.Step();
  EXPECT_NEAR(height(), 9.975F, 1e-5F);
  world.Step(40);
  EXPECT_EQ(height(), 0);
  EXPECT_FALSE(gravity.IsActive());
  EXPECT_FALSE(system.ContainsEntity(body)) << "whether or not there is a view";

  // The view lags behind, and ends exactly at the simulation's height.
  EXPECT_EQ(gravity.StepView(0.7F, 0.01F), 0);
  EXPECT_TRUE(gravity.IsOver());
}

TEST(VerticalMotion, LevitatesUpAndDown) {
  TestWorld world;
  Entity& body = world.AddBody(kStart);
  auto& levitation = *body.Get<LevitationSimComponent>();
  auto& location = *body.Get<LocationSimComponent>();
  levitation.SetHeight(2, 1);
  world.Step(10);
  EXPECT_NEAR(location.GetPosition().Y, 0.5F, 1e-5F);
  levitation.SetHeight(2, 30);
  world.Step();
  EXPECT_EQ(location.GetHeightOffset(), 2);
  levitation.SetHeight(0.5F, -1);
  world.Step(31);
  EXPECT_NEAR(location.GetHeightOffset(), 0.5F, MathUtils::EPSILON);
  EXPECT_EQ(location.GetGroundPosition().Y, 0);
}

TEST(VerticalMotion, StopsExactlyAtAHeightThatAStepWouldOvershoot) {
  TestWorld world;
  for (const auto& [from, to] : {std::pair(1.03F, 0.0F), {-1.03F, 0.0F}, {1.03F, 0.01F}}) {
    Entity& body = world.AddBody(kStart);
    body.Get<LocationSimComponent>()->SetHeightOffset(from);
    body.Get<LevitationSimComponent>()->SetHeight(to, -1);
    world.Step(30);
    EXPECT_EQ(body.Get<LocationSimComponent>()->GetHeightOffset(), to) << from;
  }
}

}  // namespace
}  // namespace Vantor
