#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "combat/perception/aggro.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/perception/vision.h"
#include "combat/weapons/target_sim_component.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/payloads/combat_payloads.h"
#include "loaders/character_sim_loader.h"
#include "platform/shapes/colliders.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

class PerceptionTest : public testing::Test {
 protected:
  static void AddWall(const Vector3& position, float height) {
    const Ref<SceneObject> wall = SceneObject::Create("wall");
    wall->SetLayer(CameraLayer::STATICENVIRONMENT);
    wall->SetPosition(position);
    wall->Add<BoxCollider>()->SetSize({1, 2 * height, 1});
  }
  /// An AI character without a behaviour tree.
  static Entity& AddAICharacter(std::string_view uid) {
    Entity& entity = TestWorld::AddFighter(uid, 'a', {});
    CharacterSimLoader::SetUpAI(entity, "");
    return entity;
  }

  TestWorld world_{TestWorld::SAMPLE_CONTENT};
};

TEST_F(PerceptionTest, TheListOfVisibleEnemiesIsUpdatedTwiceASecond) {
  auto& vision = *world_.AddFighter("charRook", 'a', {}).Get<VisionComponent>();
  vision.SetVisionRange(10);
  AddWall({5, 0, 0}, 3);
  AddWall({-5, 0, 0}, 1.3F);
  constexpr float kCrate = 1;
  AddWall({0, 0, -5}, kCrate);
  struct Case {
    const char* name;
    const Entity& other;
    bool is_seen;
  };
  const Case cases[] = {
      {"an ally", world_.AddFighter("charRook", 'a', {0, 0, 5}), false},
      {"behind the ally", world_.AddFighter("charRook", 'b', {0, 0, 10}), true},
      {"too far", world_.AddFighter("charRook", 'b', {0, 0, -10.01F}), false},
      {"behind a wall", world_.AddFighter("charRook", 'b', {7, 0, 0}), false},
      {"above a wall", world_.AddFighter("charRook", 'b', {-7, 0, 0}), true},
      {"a goose behind a crate", world_.AddFighter("charGoose", 'b', {0, 0, -7}), true},
  };
  world_.Step(9);
  EXPECT_TRUE(vision.GetVisible().empty());
  world_.Step();
  for (const Case& c : cases) EXPECT_EQ(vision.CanSee(&c.other), c.is_seen) << c.name;
}

TEST_F(PerceptionTest, TracksTheTimeSinceTheLastHitAndSwap) {
  Entity& entity = AddAICharacter("charRook");
  const auto& aggro = *entity.Get<AIAggroComponent>();
  world_.Step(3);
  EXPECT_EQ(aggro.TimeInCombat, 100);
  EXPECT_EQ(aggro.TimeSinceLastAttackerHit, AIAggroComponent::NEVER);
  entity.Get<HealthSimComponent>()->ApplyDamage(50, HealthModifierType::Default);
  world_.Step();
  SendSimEvent(EventId::CharacterSwapped, CharacterSwapEventInfo(nullptr, &entity, false));
  world_.Step();
  EXPECT_EQ(aggro.TimeSinceLastAttackerHit, 100);
  EXPECT_EQ(aggro.TimeSinceSwappedIn, 50);
}

TEST_F(PerceptionTest, TheWeaponsHitRateDefinesHowOftenTheAIMissesOnPurpose) {
  TestWorld::AddRow("wpn_warrant",
                    {{WeaponsColumnId::BaseHitRate, 0.4F}, {WeaponsColumnId::AimUpperBody, 0.25F}});
  auto& targeting = *AddAICharacter("charBailiff").Get<AITargetingComponent>();
  targeting.SetFocusTarget(&world_.AddFighter("charRook", 'b', {0, 0, 8}));
  int heads = 0;
  int bodies = 0;
  for (int roll = 0; roll < 2000; roll++) {
    targeting.TryTrackTarget(true);
    const Vector3 offset = targeting.GetAimOffset();
    targeting.TryTrackTarget(false);
    ASSERT_EQ(targeting.GetAimOffset(), offset);
    const Vector3 from_head = offset - Vector3{0, 1.75F, 0};
    if (Length(from_head) <= 0.161F) {
      heads++;
    } else if (Length(offset - Vector3{0, 1.08F, 0}) <= 0.356F) {
      bodies++;
    } else {
      ASSERT_NEAR(Length(from_head), 1, 0.001F);
      ASSERT_LE(AngleBetween(from_head, Vector3::Up()), 70.1F);
    }
  }
  EXPECT_NEAR(heads, 200, 40);
  EXPECT_NEAR(bodies, 600, 60);
}

TEST_F(PerceptionTest, AITurnsTowardItsTargetUntilTheTargetIsBenched) {
  TestWorld::AddRow("charBailiff", {{CharactersColumnId::AimSpeed, 200.0F}});
  Entity& entity = AddAICharacter("charBailiff");
  Entity& right = world_.AddFighter("charRook", 'b', {8, 0, 0});
  Entity& left = world_.AddFighter("charRook", 'b', {-8, 0, 0});
  auto& targeting = *entity.Get<AITargetingComponent>();
  targeting.SetFocusTarget(&right);
  targeting.TryTrackTarget(false);
  world_.Step(3);
  const Vector3 look = entity.Get<LookSimComponent>()->GetLookDirection();
  EXPECT_NEAR(AngleBetween(look, Vector3::Forward()), 30, 1);

  targeting.SetFocusTarget(&left);
  EXPECT_FALSE(targeting.IsTracking());
  targeting.PerfectTrackTarget(true);
  world_.Step();
  EXPECT_TRUE(entity.Get<TargetSimComponent>()->IsAimingAtHeadOf(left));
  CharacterUtils::DeactivateCharacter(left);
  world_.Step();
  EXPECT_FALSE(targeting.GetFocusTarget() || targeting.IsTracking());
}

TEST(TargetingUtils, FindsTargetsByDistanceVisibilityOrAim) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& me = world.AddFighter("charRook", 'a', {});
  world.AddFighter("charVesper", 'a', {1, 0, 0});
  Entity& dead = world.AddFighter("charEmber", 'b', {0, 0, 1});
  dead.Get<HealthSimComponent>()->SetHealth(0, false);
  world.AddObject("obj_lock_gate", {0, 0, -2});
  Entity& hidden = world.AddFighter("charEmber", 'b', {0, 0, -3});
  Entity& aside = world.AddFighter("charEmber", 'b', {6, 0, 6});
  Entity& ahead = world.AddFighter("charEmber", 'b', {3, 0, 20});
  world.AddFighter("charAuditor", 'b', {0, 0, 25});
  world.Step(11);  // The fighters' vision is only updated every ten steps.

  EXPECT_EQ(TargetingUtils::GetTarget(me, 0, 30), &hidden);
  EXPECT_EQ(TargetingUtils::GetTarget(me, 4, 30), &aside);
  EXPECT_EQ(TargetingUtils::GetTarget(me, 4, 5), nullptr);

  const auto is_enemy = [&](Entity& other) {
    return CharacterUtils::IsCharacterValid(other) && CharacterUtils::IsCharacterAnEnemy(me, other);
  };
  EXPECT_EQ(TargetingUtils::GetClosestCharacter(me, true, true, is_enemy, false), &hidden);
  EXPECT_EQ(TargetingUtils::GetClosestCharacter(me, true, true, is_enemy, true), &aside);
  EXPECT_EQ(TargetingUtils::GetClosestCharacter(me, false, true, {}, false), nullptr);

  EXPECT_EQ(TargetingUtils::GetEnemyClosestToAimInRange(me, 15), &ahead) << "and not the giant";
  EXPECT_EQ(TargetingUtils::GetEnemyClosestToAimInRange(me, 5), nullptr);
  EXPECT_NEAR(CharacterUtils::GetAngleDegToEntity(me, aside), 45, 0.01);
}

}  // namespace
}  // namespace Vantor
