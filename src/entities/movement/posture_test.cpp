#include <gtest/gtest.h>

#include "combat/destructibles/damageable_piece_component.h"
#include "combat/entity_utils.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/motion/rotation_behaviors.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/sheet_writer.h"
#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr Vector3 kAhead = Vector3::Forward();
constexpr Vector3 kRight = Vector3::Right();

struct Turner {
  explicit Turner(TestWorld& world, bool is_pitch_locked = true)
      : Rotation(*world.AddWalker({}).Get<RotationSimComponent>()) {
    Rotation.Initialize(180, kAhead, is_pitch_locked, nullptr);
  }

  RotationSimComponent& Rotation;

  float GetAngle() const { return AngleBetween(Rotation.GetCurrentFacingDir(), kAhead); }
};

TEST(Rotation, TurnsTheShorterWayAtItsSpeed) {
  TestWorld world;
  struct Case {
    const char* Name;
    Vector3 Destination;
    float FirstX;  // The direction's x after one step of 9 degrees.
    int Steps;
  };
  for (const Case& test : {
           Case{"right", kRight, 0.1564F, 10},
           Case{"left", -kRight, -0.1564F, 10},
           Case{"behind, by the right", -kAhead, 0.1564F, 20},
           Case{"almost there", {0.1F, 0, 1}, 0.0995F, 1},
       }) {
    SCOPED_TRACE(test.Name);
    Turner turner(world);
    turner.Rotation.SetDestinationFacing(test.Destination);
    world.Step();
    EXPECT_NEAR(turner.Rotation.GetCurrentFacingDir().X, test.FirstX, 1e-3F);
    world.Step(test.Steps);
    EXPECT_FALSE(turner.Rotation.IsRotating());
    EXPECT_EQ(turner.Rotation.GetCurrentFacingDir(), Normalized(test.Destination));
  }
}

TEST(Rotation, IgnoresInvalidDirections) {
  TestWorld world;
  Turner turner(world);
  turner.Rotation.SetCurrentFacing({0.6F, 0.8F, 0});
  EXPECT_EQ(turner.Rotation.GetCurrentFacingDir(), kRight);
  for (const Vector3& direction : {Vector3{0.05F, 0, 0.04F}, Vector3(), Vector3::Up(),
                                   Vector3{NAN, 0, 1}, Vector3{INFINITY, 0, 0}}) {
    turner.Rotation.SetCurrentFacing(direction);
    EXPECT_EQ(turner.Rotation.GetCurrentFacingDir(), kRight);
  }
}

TEST(Rotation, CanFaceUpAndDownIfThePitchIsNotLocked) {
  TestWorld world;
  Turner ship(world, false);
  for (const Vector3& direction : {Vector3{1, 1, 0}, Vector3::Up(), Vector3{0, -1, -1}}) {
    ship.Rotation.SetDestinationFacing(direction);
    world.Step(20);
    EXPECT_EQ(ship.Rotation.GetCurrentFacingDir(), Normalized(direction));
  }
}

/// A humanoid at a crouching spot which faces right, at the end of a street.
class Humanoid : public testing::Test {
 protected:
  Humanoid() {
    using enum NodePointType;
    using enum NodeLinkType;
    world_.SetNetwork({{"A", Endpoint, {0, 0, -20}},
                       {"B", Endpoint, {0, 0, 0}},
                       {"spot", CoverCrouching, {0, 0, 0}, 90},
                       {"open", CoverStanding, {0, 0, 0}}},
                      {{"A", Forward, "B"}, {"B", Back, "A"}, {"B", Spot, "spot"}});
    world_.Step(2);
  }

  TestWorld world_;
  Entity& body_ = world_.AddWalker({});
  RotationSimComponent& rotation_ = *body_.Get<RotationSimComponent>();
  StanceSimComponent& stance_ = *body_.Get<StanceSimComponent>();
  LookSimComponent& look_ = *body_.Get<LookSimComponent>();
};

TEST_F(Humanoid, FacesTheSideOfItsLastAimWhileInCover) {
  for (const float z : {100.0F, -100.0F}) {
    look_.CommandLookAt({100, 0, z});
    const Vector3 before = rotation_.GetCurrentFacingDir();
    world_.Step();
    EXPECT_EQ(rotation_.GetCurrentFacingDir(), before);
    stance_.CommandSwitchToReady();
    world_.Step();
    EXPECT_EQ(rotation_.GetSpeed(), 720);
    world_.Step(4);
    EXPECT_EQ(rotation_.GetCurrentFacingDir(), Normalized({1, 0, z / 100}));
    stance_.CommandSwitchToIdle();
    world_.Step(20);
    EXPECT_EQ(rotation_.GetSpeed(), 180);
    EXPECT_EQ(rotation_.GetCurrentFacingDir(), (Vector3{0, 0, z / 100}));
  }
}

TEST_F(Humanoid, CanTurnAroundInTheMiddleOfAWalk) {
  RotationViewComponent& view = body_.Attach<RotationViewComponent>();
  auto& nodes = *body_.Get<NodeMovementComponent>();
  EXPECT_TRUE(NodeMovementSystem::OrderNodeMoveTo(
      body_, {.Direction = NodeLinkType::Back, .StartNode = nodes.GetCurrentNode()}));
  world_.Step(30);
  EXPECT_EQ(rotation_.GetCurrentFacingDir(), -kAhead);
  view.SetFacing(-kAhead);
  EXPECT_TRUE(NodeMovementSystem::OrderNodeMoveTo(
      body_,
      {.Direction = NodeLinkType::Back, .IsReversed = true, .StartLink = nodes.GetCurrentLink()}));
  world_.Step();
  view.Update(rotation_, 0.05F);
  EXPECT_TRUE(view.IsTurning180());
  EXPECT_EQ(view.GetCurrentFacingDir(), -kAhead);
  view.Update(rotation_, 0.05F);
  EXPECT_LT(view.GetCurrentFacingDir().X, -0.1F);
  for (int i = 0; i < 21; i++) {
    world_.Step();
    view.Update(rotation_, 0.05F);
  }
  EXPECT_EQ(view.GetCurrentFacingDir(), kAhead);
  EXPECT_FALSE(view.IsTurning180());
}

TEST_F(Humanoid, FacesAwayFromTheTargetAfterAMeleeAttack) {
  // No system steps the attack here, so each state lasts until the body has turned.
  auto& attack = const_cast<MeleeAttack&>(body_.Attach<MeleeAttackSimComponent>().GetAttack());
  attack.DestinationPos = {5, 0, 0};
  struct Case {
    MeleeState State;
    bool TargetOnLeft;
    float X;
  };
  for (const Case& test :
       {Case{MeleeState::LeapToAttack, false, 1}, Case{MeleeState::Returning, false, -1},
        Case{MeleeState::Returning, true, -1}}) {
    attack.CurrentState = test.State;
    attack.TargetOnLeft = test.TargetOnLeft;
    world_.Step(25);
    EXPECT_NEAR(rotation_.GetCurrentFacingDir().X, test.X, 1e-3F);
  }
}

TEST_F(Humanoid, IsInCoverWhileItsStanceIsIdle) {
  auto& cover = *body_.Get<CoverUserComponent>();
  EventLog entered(EventId::EntityEnteredCover);
  EventLog left(EventId::EntityExitedCover);
  EXPECT_TRUE(cover.IsInCover());
  stance_.CommandSwitchToReady();
  world_.Step(2);
  EXPECT_EQ(left.GetCount(), 1);
  EXPECT_TRUE(cover.IsAtCover());
  stance_.CommandSwitchToIdle();
  world_.Step(2);
  EXPECT_EQ(entered.GetCount(), 1);
  cover.HookToDisable();
  world_.Step(2);
  EXPECT_EQ(left.GetCount(), 2);
  EXPECT_FALSE(cover.IsInCover());

  cover.UnhookToEnable();
  body_.Get<NodeMovementComponent>()->SetSpot(&world_.GetNode("open"));
  EXPECT_FALSE(cover.IsAtCover());
  cover.Initialize(true);
  EXPECT_TRUE(cover.IsAtCover());
}

TEST(Stance, TakesTimeToBecomeReady) {
  TestWorld world;
  auto& stance = *world.AddWalker({}).Get<StanceSimComponent>();
  stance.HookToDisable();
  stance.CommandSwitchToReady();
  EXPECT_TRUE(stance.IsIdle());
  stance.UnhookToEnable();
  stance.CommandSwitchToReady();
  stance.CommandSwitchToReady();
  EXPECT_EQ(stance.GetTransitionToReadyVersion(), 1);
  stance.Update(0.3F);
  EXPECT_TRUE(stance.IsWarmingUp());
  stance.Update(0.05F);
  EXPECT_TRUE(stance.IsReady());
  EXPECT_FALSE(stance.TransitionToDeflect());
}

TEST(Stance, DeflectsForALimitedTimeIfTheCharacterUsesNoCover) {
  TestWorld world;
  auto content = std::make_unique<ContentDatabase>(GetGameSchema());
  const SheetSource sheet = {"GameConstants",
                             {{"Uid"}, {"Value"}},
                             {{std::string("KINET_CHARACTER_DEFLECT_DURATION"), std::string("3")}}};
  ASSERT_TRUE(content->ApplyPatch(WriteSheetFile({&sheet, 1})));
  Service::SetContentDatabase(std::move(content));

  Entity& body = world.AddWalker({});
  body.Get<CharacterComponent>()->UsesCover = false;
  auto& stance = *body.Get<StanceSimComponent>();
  stance.CommandSwitchToDeflect();
  stance.Update(2.9F);
  EXPECT_TRUE(stance.IsDeflecting());
  stance.Update(0.2F);
  stance.Update(0.1F);
  EXPECT_TRUE(stance.IsReady());
}

TEST(Look, KeepsItsDirectionUntilTheNextValidCommand) {
  TestWorld world;
  Entity& body = world.AddWalker({});
  auto& look = *body.Get<LookSimComponent>();
  EXPECT_EQ(look.GetPointOfInterest(), (Vector3{0, 0, 100}));
  const Vector3 direction = look.GetLookDirection();
  EXPECT_NEAR(direction.Y, -0.015F, 1e-5F);
  body.Get<LocationSimComponent>()->MoveTo({50, 0, 0});
  EXPECT_EQ(look.GetLookDirection(), direction);

  look.CommandLookAt(look.GetPointOfInterest());
  look.CommandLookAt({NAN, 0, 0});
  look.HookToDisable();
  look.CommandLookAt({1, 0, 0});
  look.UnhookToEnable();
  EXPECT_EQ(look.GetVersion(), 0);
  look.CommandLookAt({1, 0, 0});
  EXPECT_EQ(look.GetVersion(), 1);
  EXPECT_LT(look.GetLookDirection().X, 0);
}

}  // namespace
}  // namespace Vantor
