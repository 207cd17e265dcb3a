/*
 * Runs weapons and targeting in simulated worlds whose steps last 50 ms. In the weapon tests,
 * `Arm` writes the "gun" row and adds a new shooter, the test presses or releases the trigger, and
 * `Watch` advances the world and lists the steps in which an event was sent. Expected step numbers
 * come from dividing a duration by 0.05 s and rounding up, counted from the shot in step 1. The
 * aim tests build their own worlds and check which target a ray or the targeting system finds.
 */
#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/timelines/timeline_action.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/targetable_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/characters/group_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/event_observers.h"
#include "platform/shapes/colliders.h"
#include "teams/character_utils.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Gun = WeaponsColumnId;
using Steps = std::vector<int>;

/// A character that stands ready with the weapon "gun", whose timeline takes 200 ms.
class WeaponTest : public testing::Test {
 protected:
  WeaponTest() {
    TestWorld::AddRow("bang",
                      {{ActionTimelineColumnId::Actions, std::vector<std::string>{"act_tag"}},
                       {ActionTimelineColumnId::Times, std::vector<int32_t>{0}},
                       {ActionTimelineColumnId::TotalTime, 200}});
    TestWorld::AddRow("gun", {{Gun::FireAction, std::string("bang")}});
    TestWorld::AddRow("charTollClerk",
                      {{CharactersColumnId::WeaponIds, std::vector<std::string>{"gun"}}});
    events_.OnSim(EventId::OnTimelineActionTriggered, [this](const TimelineActionEventParam& shot) {
      if (shot.ActionUid == "act_tag") charge_ = shot.Parameters.ChargePct;
    });
  }

  // Columns that `cells` leaves out keep what earlier calls in the same test wrote, so the order
  // of the cases matters. The 10 steps let the stance become ready, so that a press fires in the
  // very next step.
  WeaponSimComponent& Arm(TestWorld::Cells cells) {
    TestWorld::AddRow("gun", cells);
    shooter_ = &TestWorld::AddFighter("charTollClerk", 'a', {});
    shooter_->Get<StanceSimComponent>()->TransitionToReady();
    world_.Step(10);
    return *shooter_->Get<WeaponSimComponent>();
  }

  /// Runs `steps` simulation steps. Returns the steps, counted from 1, in which the shooter has
  /// sent the event.
  Steps Watch(int steps, EventId id = EventId::WeaponShotFired) {
    Steps found;
    EventLog log(id);
    for (int step = 1; step <= steps; step++) {
      log.OnSent = [&](Entity& entity) {
        // Shooters of earlier `Arm` calls are still in the world, so events of other entities are
        // ignored. Two events in one step would list that step twice.
        if (&entity == shooter_) found.push_back(step);
      };
      world_.Step();
    }
    return found;
  }

  TestWorld world_{TestWorld::SAMPLE_CONTENT};
  Entity* shooter_ = nullptr;
  /// The charge of the last shot.
  std::optional<float> charge_;
  EventObservers events_;
};

TEST_F(WeaponTest, AutomaticFireKeepsItsExactRate) {
  WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 0.12F}, {Gun::IsAutoFire, true}});
  EXPECT_TRUE(weapon.OnTriggerWeapon());
  // The fraction of a step left over from each cooldown carries over. 0.12 s are 2.4 steps, so
  // after step 1 shots are due at 3.4, 5.8, 8.2 and 10.6, and fall in steps 4, 6, 9 and 11.
  // Rounding each cooldown up to 3 steps would give 4, 7 and 10.
  EXPECT_EQ(Watch(18), (Steps{1, 4, 6, 9, 11, 13, 16, 18}));
  weapon.OnWeaponReleased();
  ASSERT_FALSE(weapon.IsCooledDown());

  // The next shot is due at 1 + 8 * 2.4 = 20.2, which is the third step of the watch below.
  EXPECT_TRUE(weapon.OnTriggerWeapon()) << "it will fire, so this must be sent to the peers";
  EXPECT_EQ(weapon.GetQueuedAttackVersion(), 2);
  EXPECT_EQ(Watch(3).size(), 1);
  weapon.OnWeaponReleased();
  EXPECT_EQ(Watch(10), Steps());
}

TEST_F(WeaponTest, AShotQueuedDuringTheCooldownExpiresAfterTwoSeconds) {
  const struct {
    float Cooldown;
    bool CanQueue, Counts;
    Steps Shots;
  } kCases[] = {{0.48F, false, false, {}}, {0.48F, true, true, {10}}, {2.5F, true, false, {}}};
  // 0.48 s are 9.6 steps, so the queued shot falls in step 11, the tenth of the second watch. A
  // cooldown of 2.5 s outlasts the 2 s for which a shot stays queued, so that press already
  // returns false.
  for (const auto& test : kCases) {
    WeaponSimComponent& weapon =
        Arm({{Gun::Cooldown, test.Cooldown}, {Gun::CanQueueAttack, test.CanQueue}});
    weapon.OnTriggerWeapon();
    ASSERT_EQ(Watch(1), Steps{1});
    EXPECT_EQ(weapon.OnTriggerWeapon(), test.Counts);
    EXPECT_EQ(Watch(60), test.Shots);
  }
}

TEST_F(WeaponTest, AnOverheatedWeaponCannotFireUntilItIsCold) {
  const struct {
    /// The heat before and after one step. The weapon first cools by up to 0.5, and then fires.
    float Before;
    float After;
    int StepsToCool;
  } kCases[] = {{0, 10, 0}, {0.3F, 10, 0}, {90, 99.5F, 0}, {90.5F, 100, 50}, {95.5F, 105, 53}};
  // Per step the weapon cools by 10 * 0.05 = 0.5, or by 2 once it has overheated at 100. From 90.5
  // it cools to 90 and the shot makes it 100, which takes 50 steps to vanish. From 95.5 it reaches
  // 105, which takes 52.5 and so 53 steps. From 0.3 it stops at 0, not below.
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.Before);
    WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 10.0F},
                                      {Gun::IsAutoFire, true},
                                      {Gun::HeatGeneration, 10},
                                      {Gun::CoolingRate, 10},
                                      {Gun::OverHeatCoolingRate, 40}});
    weapon.SetHeatValue(test.Before);
    weapon.OnTriggerWeapon();
    const bool overheats = test.StepsToCool > 0;
    EXPECT_EQ(Watch(1, EventId::WeaponOverHeated).size(), overheats);
    EXPECT_FLOAT_EQ(weapon.GetHeatValue(), test.After);
    // A heat of 10 is also gone after 20 steps, but the event is only sent after overheating.
    EXPECT_EQ(Watch(60, EventId::WeaponCooled), overheats ? Steps{test.StepsToCool} : Steps());
    // The cooldown of 10 s is 200 steps, so a trigger that is still held fires again within this
    // watch.
    EXPECT_EQ(Watch(200).empty(), overheats) << "overheating releases the trigger";
  }

  // Keeps the cooling rates of the cases above. 30 steps take the heat from 100 to 40, and 20 more
  // take it to 0. Cooling comes before firing, so the shot falls in that same step.
  WeaponSimComponent& weapon = Arm({});
  weapon.SetHeatValue(100);
  world_.Step(30);
  weapon.OnTriggerWeapon();
  EXPECT_EQ(Watch(30), Steps{20});
}

TEST_F(WeaponTest, AChargedShotIsFiredOnReleaseAndAHigherChargeMeansALongerCooldown) {
  const struct {
    int StepsHeld;
    std::optional<float> Fired;
    int StepsToCool;  // Counted from the release. The cooldown after a full charge is 0.98 s.
  } kCases[] = {{6, {}, 6}, {12, 0.6F, 13}, {30, 1, 21}};
  // A full charge takes 20 steps. 6 steps give 0.3, below the minimum of 0.5, so nothing is fired,
  // yet a cooldown of 0.3 * 0.98 s, or 5.88 steps, still runs. 12 steps give 0.6: the shot falls
  // in step 1 after the release, and 0.6 * 0.98 s add 11.76 steps, which makes 13. 30 steps are
  // capped at a charge of 1, and 1 + 19.6 makes 21.
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.StepsHeld);
    WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 0.98F},
                                      {Gun::IsChargeShot, true},
                                      {Gun::ChargeTime, 1.0F},
                                      {Gun::MinimumChargePct, 0.5F},
                                      {Gun::HeatGeneration, 200}});
    charge_.reset();
    EXPECT_TRUE(weapon.OnTriggerWeapon());
    EXPECT_FALSE(weapon.OnTriggerWeapon());
    EXPECT_EQ(Watch(test.StepsHeld), Steps());
    weapon.OnWeaponReleased();
    world_.Step(test.StepsToCool - 1);
    // -1 stands for no shot on both sides, so an unexpected shot fails as well as a missing one.
    EXPECT_NEAR(charge_.value_or(-1), test.Fired.value_or(-1), 1e-5);
    EXPECT_FALSE(weapon.OnTriggerWeapon());
    world_.Step();
    EXPECT_EQ(weapon.GetChargePct(), 0);
    EXPECT_EQ(weapon.GetHeatValue(), 0);
    EXPECT_TRUE(weapon.OnTriggerWeapon());
  }
}

TEST_F(WeaponTest, ACharactersWeaponsAreUsedInTurnAndShareTheirHeat) {
  TestWorld::AddRow("other", {{Gun::Cooldown, 1.0F}});
  TestWorld::AddRow("charTollClerk",
                    {{CharactersColumnId::WeaponIds, std::vector<std::string>{"gun", "other"}}});
  for (const bool blocks : {false, true}) {
    WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 1.0F},
                                      {Gun::HeatGeneration, 30},
                                      {Gun::BlockWeaponWhileProcessing, blocks}});
    weapon.OnTriggerWeapon();
    // The timeline takes 4 steps from the shot in step 1, so a weapon that blocks is swapped in
    // step 5, and one that doesn't in the step of the shot.
    EXPECT_EQ(Watch(10, EventId::WeaponChanged), Steps{blocks ? 5 : 1});
    EXPECT_EQ(weapon.GetWeaponId(), "other");
    EXPECT_EQ(weapon.GetHeatValue(), 30);
    EXPECT_FALSE(weapon.IsCooledDown());

    // Unlike the automatic swap, which passes on heat and cooldown, choosing a weapon by its id
    // starts without either.
    weapon.ChangeWeapon("gun");
    EXPECT_TRUE(weapon.IsCooledDown() && weapon.GetHeatValue() == 0);
    weapon.ChangeWeapon("no such thing");
    EXPECT_FALSE(weapon.OnTriggerWeapon());
  }

  WeaponSimComponent& weapon = Arm(
      {{Gun::Cooldown, 0.1F}, {Gun::IsAutoFire, true}, {Gun::BlockWeaponWhileProcessing, false}});
  weapon.OnTriggerWeapon();
  EXPECT_EQ(Watch(1), Steps{1});
  EXPECT_EQ(weapon.GetWeaponId(), "other");
  weapon.OnWeaponReleased();
  EXPECT_EQ(Watch(40), Steps()) << "whichever is in hand, a release ends the fire";
}

TEST_F(WeaponTest, TheScriptOfAShotRunsUntilTheAttackIsCancelled) {
  TestScript::Provide("endless", "");
  WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 0.1F},
                                    {Gun::IsAutoFire, true},
                                    {Gun::BlockWeaponWhileProcessing, true},
                                    {Gun::FireScriptId, std::string("endless")}});
  weapon.OnTriggerWeapon();
  // The cooldown is only 2 steps, so it is the running script that holds back further shots.
  EXPECT_EQ(Watch(20), Steps{1});
  EXPECT_TRUE(weapon.IsProcessingAttack());
  weapon.CancelWeapon();
  EXPECT_FALSE(weapon.IsProcessingAttack());

  TestWorld::AddRow("charTollClerk",
                    {{CharactersColumnId::WeaponIds, std::vector<std::string>{"gun", "gun"}}});
  WeaponSimComponent& first =
      Arm({{Gun::BlockWeaponWhileProcessing, false}, {Gun::IsAutoFire, false}});
  first.OnTriggerWeapon();
  // 10 steps outlast the timeline of 4, so only the script, still set in the "gun" row, can keep
  // the attack going.
  world_.Step(10);
  EXPECT_TRUE(first.IsProcessingAttack()) << "the next weapon must not end it";
}

TEST_F(WeaponTest, AnAttackThatIsInterruptedIsNotResumed) {
  const std::function<void()> kEnds[] = {
      [this] { shooter_->Get<WeaponSimComponent>()->HookToDisable(); },
      [this] { shooter_->Get<StanceSimComponent>()->TransitionToIdle(); },
      [this] { shooter_->Get<HealthSimComponent>()->SetHealth(0, false); },
      [this] { CharacterUtils::DeactivateCharacter(*shooter_); },
  };
  struct Moment {
    const char* Name;
    int Steps;
    bool Charges;
  };
  for (const auto& end : kEnds) {
    // The shot of step 1 ends in step 5 and the next is due in step 11, so after 6 steps no attack
    // is being processed. A charge has reached 0.3 by then.
    for (const Moment& moment : {Moment{"during a shot", 1, false}, Moment{"between two", 6, false},
                                 Moment{"while charging", 6, true}}) {
      SCOPED_TRACE(moment.Name);
      WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 0.5F},
                                        {Gun::IsAutoFire, true},
                                        {Gun::IsChargeShot, moment.Charges},
                                        {Gun::ChargeTime, 1.0F}});
      weapon.OnTriggerWeapon();
      world_.Step(moment.Steps);
      end();
      world_.Step();
      // Only a shot in progress counts as cancelled. A held trigger or a charge is dropped without
      // setting this.
      EXPECT_EQ(weapon.WeaponGotCancelled(), moment.Steps == 1);
      // Undoes all four endings, whichever was used. The trigger was never released, and 20 steps
      // outlast the cooldown of 10, so a hold that survived would fire in the watch below.
      weapon.UnhookToEnable();
      EntityUtils::ReviveEntity(shooter_);
      CharacterUtils::ActivateCharacter(*shooter_);
      shooter_->Get<StanceSimComponent>()->TransitionToReady();
      EXPECT_EQ(Watch(20), Steps());
      EXPECT_TRUE(weapon.OnTriggerWeapon());
    }
  }
}

TEST_F(WeaponTest, AutomaticFireStartsWhenTheWeaponIsEnabledIfTheTriggerWasPressedBefore) {
  WeaponSimComponent& weapon = Arm({{Gun::Cooldown, 0.5F}, {Gun::IsAutoFire, true}});
  weapon.HookToDisable();
  EXPECT_TRUE(weapon.OnTriggerWeapon());
  EXPECT_EQ(Watch(5), Steps());
  weapon.UnhookToEnable();
  // A press made while the weapon is disabled is kept, unlike one made before. The cooldown of 0.5
  // s puts the second shot 10 steps after the first.
  EXPECT_EQ(Watch(12), (Steps{1, 11}));
}

TEST(Aim, TheRayHitsEnemiesAndWallsButNotAllies) {
  for (const bool in_server : {false, true}) {
    SCOPED_TRACE(in_server);
    TestWorld world(in_server);
    const int sim_layer = in_server ? CameraLayer::SERVERSIM : CameraLayer::CLIENTSIM;
    const auto add_ball = [&](float z, int layer, Entity* owner) {
      const Ref<SceneObject> object = SceneObject::Create("ball");
      object->SetPosition({0, 0, z});
      object->SetLayer(layer);
      object->Add<SphereCollider>();
      if (owner) object->Add<EntityRef>(owner);
    };
    Entity& self = world.AddWalker({});
    Entity& friendly = world.AddWalker({});
    Entity& enemy = world.AddWalker({});
    self.Attach<GroupComponent>().AddMembership("team_a");
    // Only the enemy declares the hostility, which is enough to make it a target. `friendly`
    // belongs to no group and is passed over.
    enemy.Attach<GroupComponent>().AddRelationship(GroupRelationship::RelationshipEnemy, "team_a");
    add_ball(2, sim_layer, &self);
    add_ball(4, sim_layer, &friendly);
    // This ball is nearer than the enemy's other one but in the layer of the opposite side, so the
    // ray must pass it. Hitting it would give 5.5 instead of 8 - 0.5 = 7.5.
    add_ball(6, in_server ? CameraLayer::CLIENTSIM : CameraLayer::SERVERSIM, &enemy);
    add_ball(8, sim_layer, &enemy);
    add_ball(10, CameraLayer::STATICENVIRONMENT, nullptr);

    const auto target = TargetingUtils::RaycastForTarget(self, {}, Vector3::Forward());
    ASSERT_TRUE(target);
    EXPECT_EQ(target->Entity, &enemy);
    EXPECT_EQ(target->Hit.Point, (Vector3{0, 0, 7.5F}));
    // An untargetable enemy doesn't stop the ray, which goes on to the wall. A wall gives a result
    // with a null entity, while empty space gives no result.
    enemy.Attach<TargetableSimComponent>().SetTargetable(false);
    const auto wall = TargetingUtils::RaycastForTarget(self, {}, Vector3::Forward());
    ASSERT_TRUE(wall);
    EXPECT_EQ(wall->Entity, nullptr);
    EXPECT_FALSE(TargetingUtils::RaycastForTarget(self, {}, -Vector3::Forward()));
  }
}

TEST(Aim, ThePreviousTargetIsStillKnownWhenNothingIsTargeted) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& shooter = world.AddFighter("charRook", 'a', {});
  world.AddFighter("charVesper", 'a', {0, 0, 5});
  Entity& enemy = world.AddFighter("charEmber", 'b', {0, 0, 10});
  const auto& aim = *shooter.Get<TargetSimComponent>();

  world.Aim(shooter, enemy, LimbId::Head);
  world.Step();
  EXPECT_EQ(aim.GetTarget(), &enemy) << "friends are in nobody's way";
  EXPECT_TRUE(aim.IsAimingAtHeadOf(enemy));
  const float head_height = aim.GetHitOffset().Y;

  // The version follows the target, not the point that is hit: moving from head to body leaves it
  // alone, and losing the target raises it by one.
  const int version = aim.GetVersion();
  world.Aim(shooter, enemy);
  world.Step();
  EXPECT_FALSE(aim.IsAimingAtHeadOf(enemy));
  EXPECT_LT(aim.GetHitOffset().Y, head_height);
  EXPECT_EQ(aim.GetVersion(), version);

  const Vector3 offset = aim.GetHitOffset();
  enemy.Get<TargetableSimComponent>()->SetTargetable(false);
  world.Step();
  EXPECT_EQ(aim.GetTarget(), nullptr);
  EXPECT_EQ(aim.GetVersion(), version + 1);
  EXPECT_EQ(aim.GetLatestTarget(), &enemy);
  EXPECT_EQ(aim.GetLatestHitOffset(), offset);
}

TEST(Aim, RemotePlayersHitATargetsRecentPositionUnlessAWallIsInTheWay) {
  for (const bool has_wall : {false, true}) {
    SCOPED_TRACE(has_wall);
    TestWorld world(TestWorld::SAMPLE_CONTENT);
    Entity& shooter = world.AddFighter("charRook", 'a', {});
    Entity& runner = world.AddFighter("charEmber", 'b', {0, 0, 10});
    const Ref<SceneObject> wall = SceneObject::Create("Wall");
    wall->SetLayer(CameraLayer::STATICENVIRONMENT);
    // The wall exists in both cases, but at -5 it is behind the shooter and off the line of sight.
    wall->SetPosition({0, 1, has_wall ? 5.0F : -5.0F});
    wall->Add<BoxCollider>();
    int hits = 0;
    for (int step = 0; step < 30; step++) {
      // The target runs away at 6 units per second, while the remote player still sees it at the
      // old position.
      runner.Get<LocationSimComponent>()->MoveTo({0.3F * static_cast<float>(step), 0, 10});
      shooter.Get<LookSimComponent>()->FollowPeer({0, 1, 0}, {0, 1, 10});
      world.Step();
      hits += shooter.Get<TargetSimComponent>()->GetTarget() == &runner;
    }
    if (has_wall) {
      EXPECT_EQ(hits, 0);
    } else {
      // In these 10 steps the runner gets 3 units away from the line, so the later hits rely on
      // its earlier positions.
      EXPECT_NEAR(hits, 11, 2) << "for 0.5 s";
    }
  }
}

TEST(Aim, LagCompensationIgnoresPositionsFromBeforeAHeroSwap) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& shooter = world.AddFighter("charRook", 'a', {});
  Entity& other = world.AddFighter("charEmber", 'b', {0, 0, 10});
  shooter.Get<LookSimComponent>()->FollowPeer({0, 1, 0}, {0, 1, 10});
  // Searches directly, without a world step, so that the target can also be checked right after
  // the swap.
  const auto is_hit = [&] {
    ArenaTargetingSimSystem::FindTarget(shooter);
    return shooter.Get<TargetSimComponent>()->GetTarget() == &other;
  };
  world.Step();
  EXPECT_TRUE(is_hit());
  CharacterUtils::DeactivateCharacter(other);
  world.Step();
  // The old position is at most two steps old in the checks below, well within the 0.5 s of
  // compensation, so it must be the deactivation that rules it out.
  other.Get<LocationSimComponent>()->MoveTo({30, 0, 10});
  CharacterUtils::ActivateCharacter(other);
  EXPECT_FALSE(is_hit());
  world.Step();
  EXPECT_FALSE(is_hit());
}

}  // namespace
}  // namespace Vantor
