/*
 * Tests melee attacks and the defenses against them in a small simulated world. Each test starts
 * with one attacker of team 'a' at the origin, adds opponents of team 'b', and advances the world
 * step by step. The fixture records the melee events in the order in which they are sent, and the
 * tests compare this record with the expected sequence or use it to decide how long to step.
 * Landing positions are also checked directly, without an attack.
 */
#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/melee/melee_landing.h"
#include "combat/melee/melee_utils.h"
#include "combat/motion/node_movement_system.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/actions_sheets.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/event_observers.h"
#include "platform/shapes/colliders.h"
#include "teams/character_utils.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// In these tests, strikes take half a second and deal no damage.
class Melee : public testing::Test {
 protected:
  // Both timelines get a single action at time 0 and a total time of 500 ms. Only the events
  // listed here are recorded, so the tests can compare the whole record without noise from other
  // events.
  Melee() {
    using Id = ActionTimelineColumnId;
    for (const char* timeline : {"timeline_gate_slam", "timeline_cane"}) {
      TestWorld::AddRow(timeline, {{Id::Actions, std::vector<std::string>{"act_anim_melee"}},
                                   {Id::Times, std::vector{0}},
                                   {Id::TotalTime, 500}});
    }
    using enum EventId;
    for (const EventId id :
         {AbilityWithoutTarget, MeleeInvalidTarget, MeleeTargetOutOfRange, MeleeFailedDueToObstacle,
          MeleeAttackStarted, MeleeAttackerReachedMidAirToTarget, MeleeAttackerLanded,
          MeleeAttackerReachedMidAirBack, MeleeAttackEnded, MeleeDefenseStarted,
          MeleeDefenseEnded}) {
      events.OnSim(id, [this, id] { heard.push_back(id); });
    }
  }

  static Vector3 PlaceOf(const Entity& e) { return e.Get<LocationSimComponent>()->GetPosition(); }
  // Weapon and movement represent all the capabilities that `MeleeWeapon::SetBusy` switches.
  static bool IsFree(const Entity& e) {
    return e.Get<WeaponSimComponent>()->IsEnabled() && e.Get<MovementSimComponent>()->IsEnabled();
  }
  static void AddWall(const Vector3& center, const Vector3& size) {
    const Ref<SceneObject> wall = SceneObject::Create("Wall");
    wall->SetLayer(CameraLayer::STATICENVIRONMENT);
    wall->SetPosition(center);
    wall->Add<BoxCollider>()->SetSize(size);
  }
  // Stops as soon as the given event is the latest one in the record, and takes no step if it
  // already is. The limit of 200 steps keeps a missing event from hanging the test, and the
  // expectations that follow then fail.
  void StepUntil(EventId id) {
    for (int i = 0; i < 200 && (heard.empty() || heard.back() != id); i++) world.Step();
  }
  std::optional<Vector3> FindLanding(const Entity& target) const {
    return FindMeleeLanding(rook, target, attack.GetConstants());
  }

  TestWorld world{TestWorld::SAMPLE_CONTENT};
  // The members are initialized in the order of their declaration, so the world must come before
  // the attacker, and the attacker before its attack component.
  Entity& rook = world.AddFighter("charRook", 'a', {});
  MeleeAttackSimComponent& attack = *rook.Get<MeleeAttackSimComponent>();
  EventObservers events;
  std::vector<EventId> heard;
};

TEST_F(Melee, TheAttackerLeapsToTheTargetAndCannotDieUntilItIsBack) {
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {0, 0, 10});
  ASSERT_TRUE(MeleeUtils::StartMeleeAttack(rook, &clerk));
  EXPECT_FALSE(IsFree(rook));
  world.Step(10);
  EXPECT_NEAR(PlaceOf(rook).Y, 3, 0.01F);
  // Half of the way from 0 to the landing at 11.
  EXPECT_NEAR(PlaceOf(rook).Z, 5.5F, 0.01F);
  StepUntil(EventId::MeleeAttackerLanded);
  // The clerk isn't attached to a node network, so the landing is 1 beyond it on the line from the
  // attacker.
  EXPECT_EQ(PlaceOf(rook), (Vector3{0, 0, 11}));
  EXPECT_TRUE(attack.IsAttacking());

  // The tag that `StartMeleeAttack` adds must keep the attacker alive without health until the
  // attack is over. The death then follows, as the last check shows.
  rook.Get<HealthSimComponent>()->SetCurrentHealth(0);
  world.Step(20);
  EXPECT_FALSE(CharacterUtils::IsCharacterDead(rook));
  StepUntil(EventId::MeleeAttackEnded);
  using enum EventId;
  EXPECT_EQ(heard,
            (std::vector{MeleeAttackStarted, MeleeAttackerReachedMidAirToTarget,
                         MeleeAttackerLanded, MeleeAttackerReachedMidAirBack, MeleeAttackEnded}));
  EXPECT_EQ(PlaceOf(rook), Vector3());
  EXPECT_TRUE(IsFree(rook));
  EXPECT_TRUE(attack.IsInCooldown());
  EXPECT_TRUE(CharacterUtils::IsCharacterDead(rook));
}

TEST_F(Melee, AnEventTellsWhyATargetIsRefused) {
  EXPECT_FALSE(MeleeUtils::StartMeleeAttack(rook, nullptr));
  EXPECT_EQ(std::exchange(heard, {}), std::vector{EventId::AbilityWithoutTarget});

  // The wall covers x from -5.5 to -4.5, so it stands between the attacker and the target at x
  // -10, but not in the way of the other targets.
  AddWall({-5, 0, 0}, {1, 20, 4});
  struct Case {
    const char* Target;
    Vector3 Place;
    EventId Heard;
  };
  // The order matters: the last case starts an attack, and the first check for silence below needs
  // it to be still running. The distances 16 and 16.01 enclose the limit of the range, which
  // itself is allowed.
  for (const Case& c : {
           Case{"charCabinet", {5, 0, 0}, EventId::MeleeInvalidTarget},
           Case{"charTollClerk", {0, 0, 16.01F}, EventId::MeleeTargetOutOfRange},
           Case{"charTollClerk", {-10, 0, 0}, EventId::MeleeFailedDueToObstacle},
           Case{"charTollClerk", {0, 0, -16}, EventId::MeleeAttackStarted},
       }) {
    EXPECT_EQ(MeleeUtils::StartMeleeAttack(rook, &world.AddFighter(c.Target, 'b', c.Place)),
              c.Heard == EventId::MeleeAttackStarted);
    EXPECT_EQ(std::exchange(heard, {}), std::vector{c.Heard});
  }

  // These attacks are refused without an event, since the target isn't the reason.
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {0, 0, -8});
  // Clears the record first, since the steps between the checks add the events of the running
  // attack.
  const auto expect_silence = [&](const char* reason) {
    heard = {};
    EXPECT_FALSE(MeleeUtils::StartMeleeAttack(rook, &clerk));
    EXPECT_EQ(heard, std::vector<EventId>()) << reason;
  };
  expect_silence("it attacks already");
  while (!attack.IsInCooldown()) world.Step();
  expect_silence("it has to rest");
  while (attack.IsInCooldown()) world.Step();
  // The cooldown is over at this point, so running is the only reason left for a refusal.
  rook.Get<MovementSimComponent>()->StartMovingTo(PlaceOf(rook), {5, 0, 0});
  expect_silence("it is running");
}

TEST_F(Melee, TheAttackerLandsAheadOfARunningTarget) {
  Entity& runner = world.AddFighter("charTollClerk", 'b', {0, 0, 10});
  auto& movement = *runner.Get<MovementSimComponent>();
  movement.StartMovingTo(PlaceOf(runner), {5, 0, 10});
  // The world isn't stepped in this test, so the runner stays at (0, 0, 10) and only its path
  // changes. The leg of length 5 is longer than the melee distance of 1, so the landing is on the
  // leg itself.
  EXPECT_EQ(FindLanding(runner), (Vector3{1, 0, 10}));
  movement.StartMovingTo(PlaceOf(runner), {0.5F, 0, 10});
  EXPECT_EQ(FindLanding(runner), (Vector3{-0.5F, 0, 10}));
  // The way is listed from its far end to its near end. The leg to x 0.25 uses up 0.25 of the
  // distance, and the other 0.75 lead from z 10 toward z 20, to z 10.75.
  const Vector3 way[] = {{0.5F, 0, 20}, {0.5F, 0, 10}};
  movement.StartFollowingPath(PlaceOf(runner), {0.25F, 0, 10}, way);
  EXPECT_EQ(FindLanding(runner), (Vector3{0.5F, 0, 10.75F}));
}

TEST_F(Melee, TheAttackerLandsAtTheNearestFreePositionBesideAStandingTarget) {
  using enum NodePointType;
  world.SetNetwork({{"here", Endpoint, {3, 0, 10}},
                    {"left", Endpoint, {-9, 0, 10}},
                    {"right", Endpoint, {9, 0, 10}}},
                   {{"here", NodeLinkType::Right, "right"}, {"left", NodeLinkType::Right, "here"}});
  Entity& clerk = world.AddFighter("charTollClerk", 'b', {3, 0, 10});
  // Without a current node, the search would propose just the place behind the clerk instead of
  // one place for each link.
  NodeMovementSystem::AttachToNetwork(clerk);
  world.Step(5);
  // The links lead to x -9 and x 9, which gives the places x 2 and x 4. They are about 10.2 and
  // 10.8 away from the attacker, so x 2 wins.
  EXPECT_EQ(FindLanding(clerk), (Vector3{2, 0, 10}));
  // The wall covers x from 1.4 to 2.4 around z 9.5. Seen from above, the straight way to x 2
  // passes there at x 1.9 and is blocked, while the way to x 4 passes at x 3.8.
  AddWall({1.9F, 0, 9.5F}, {1, 20, 0.2F});
  EXPECT_EQ(FindLanding(clerk), (Vector3{4, 0, 10}));
}

TEST_F(Melee, EnemiesStrikeBackWhenAnAttackerLeapsCloseToThem) {
  Entity& bailiff = world.AddFighter("charBailiff", 'b', {0, 0, 10});
  const auto defense_of = [](const Entity& e) { return e.Get<MeleeDefenseSimComponent>(); };
  // The attacker lands at (0, 0, 11). The three bystanders stand 3, 3.1 and 1 away from there, and
  // only the first is both close enough and an enemy.
  const auto* at_the_edge = defense_of(world.AddFighter("charBailiff", 'b', {3, 0, 11}));
  const auto* too_far = defense_of(world.AddFighter("charBailiff", 'b', {-3.1F, 0, 11}));
  const auto* friendly = defense_of(world.AddFighter("charBailiff", 'a', {1, 0, 11}));
  MeleeUtils::StartMeleeAttack(rook, &bailiff);
  world.Step(20);
  EXPECT_TRUE(defense_of(bailiff)->IsAttacking());
  EXPECT_FALSE(IsFree(bailiff));
  StepUntil(EventId::MeleeAttackEnded);
  EXPECT_TRUE(IsFree(bailiff));
  EXPECT_TRUE(defense_of(bailiff)->IsInCooldown());
  EXPECT_EQ(at_the_edge->GetVersion(), 1);
  EXPECT_EQ(too_far->GetVersion() + friendly->GetVersion(), 0);
}

TEST_F(Melee, InterruptingAnAttackStopsItsTimeline) {
  Entity& bailiff = world.AddFighter("charBailiff", 'b', {0, 0, 10});
  // Doesn't use `MeleeUtils::StartMeleeAttack`, which adds a tag that prevents the attacker's
  // death.
  attack.Attack(&bailiff);
  // By now both fighters are striking, so the interruption hits two running timelines.
  world.Step(20);
  for (const Entity* fighter : {&rook, &bailiff}) {
    // This disabling is independent of the melee. The end of the defense must lift only its own,
    // which the last line of the test checks.
    fighter->Get<WeaponSimComponent>()->HookToDisable();
  }
  rook.Get<HealthSimComponent>()->SetCurrentHealth(0);
  world.Step();
  EXPECT_FALSE(attack.IsInCooldown());
  EXPECT_FALSE(attack.IsAttacking() || bailiff.Get<MeleeDefenseSimComponent>()->IsAttacking());
  // These steps would give a timeline that wasn't canceled the time to finish and to send a second
  // end event.
  world.Step(40);
  EXPECT_EQ(std::ranges::count(heard, EventId::MeleeAttackEnded), 1);
  EXPECT_EQ(std::ranges::count(heard, EventId::MeleeDefenseEnded), 1);
  EXPECT_FALSE(bailiff.Get<WeaponSimComponent>()->IsEnabled());
}

TEST_F(Melee, TheAttackerCanBeDestroyedDuringAnyOfItsEvents) {
  const Entity& bailiff = world.AddFighter("charBailiff", 'b', {0, 0, 10});
  using enum EventId;
  // Each round destroys the attacker at a different moment, from the disabling of its capabilities
  // to the end of the attack.
  for (const EventId id :
       {AimEnabledOrDisabled, MeleeAttackStarted, MeleeAttackerReachedMidAirToTarget,
        MeleeAttackerLanded, OnTimelineActionTriggered, MeleeAttackEnded}) {
    SCOPED_TRACE(EnumTable<EventId>::GetName(id));
    Entity& doomed = world.AddFighter("charRook", 'a', {2, 0, 0});
    Entity* heir = nullptr;
    EventObservers fate;
    fate.OnSim(id, [&] {
      // Stops observing first, so that events sent by the next two lines can't run this code
      // again.
      fate.Clear();
      world.Destroy(doomed);
      heir = &world.AddFighter("charRook", 'a', {4, 0, 0});
    });
    MeleeUtils::StartMeleeAttack(doomed, &bailiff);
    world.Step(80);
    // Fails if the event was never sent, in which case the round would have tested nothing.
    ASSERT_TRUE(heir);
    // What remains of the attack must neither disable nor move the new fighter, and the target
    // must not stay disabled.
    EXPECT_TRUE(IsFree(*heir) && IsFree(bailiff));
    EXPECT_EQ(PlaceOf(*heir), (Vector3{4, 0, 0}));
    world.Destroy(*heir);
  }
  EXPECT_TRUE(world.GetErrors().empty());
}

}  // namespace
}  // namespace Vantor
