#include <gtest/gtest.h>

#include <random>

#include "combat/abilities/ability_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_system.h"
#include "testing/test_match.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// As a button of the battle does.
void Dash(Entity& hero, NodeLinkType direction) {
  const auto& nodes = *hero.Get<NodeMovementComponent>();
  if (!nodes.IsDirectionAvailable(direction)) return;
  NodeLink* link = nodes.GetCurrentLink();
  NodeMovementSystem::OrderNodeMoveTo(hero, {.Direction = link ? link->Type : direction,
                                             .IsReversed = link && link->Type != direction,
                                             .StartLink = link,
                                             .StartNode = nodes.GetCurrentNode()});
}

/// What somebody does who knows little of the game: the same on the device as on the server.
void ActAtRandom(std::mt19937& random, Entity& hero, const Entity& enemy) {
  auto& stance = *hero.Get<StanceSimComponent>();
  auto& weapon = *hero.Get<WeaponSimComponent>();
  hero.Get<LookSimComponent>()->CommandLookAt(enemy.Get<LocationSimComponent>()->GetPosition() +
                                              Vector3::Up());
  switch (random() % 16) {
    case 0:
      return stance.CommandSwitchToIdle();
    case 1:
      return stance.CommandSwitchToReady();
    case 2:
    case 3:
    case 4:
      return static_cast<void>(weapon.OnTriggerWeapon());
    case 5:
    case 6:
      return weapon.OnWeaponReleased();
    case 7:
      return static_cast<void>(hero.Get<AbilitySimComponent>()->TryActivateAbility());
    case 8:
      return Dash(hero, static_cast<NodeLinkType>(1 + random() % 4));
    default:
      return;
  }
}

}  // namespace

TEST(Match, TheDeviceGetsAllThatIsOnTheServer) {
  TestMatch match;
  match.Step(60);
  ASSERT_TRUE(match.GetHero());
  EXPECT_EQ(match.Compare(), "");
  EXPECT_TRUE(match.GetErrors().empty());
}

TEST(Match, AShotOnTheDeviceHitsOnTheServer) {
  TestMatch match;
  match.Step(60);
  Entity& hero = *match.GetHero();
  Entity& enemy = match.GetClientCopy(match.GetEnemy());
  match.OnServer([&] { match.GetEnemy().Get<StanceSimComponent>()->CommandSwitchToReady(); });
  EventLog shots(EventId::WeaponShotFired);
  const auto server_shots =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::WeaponShotFired); });
  for (int step = 0; step < 200; step++) {
    hero.Get<LookSimComponent>()->CommandLookAt(enemy.Get<LocationSimComponent>()->GetPosition() +
                                                Vector3::Up());
    hero.Get<WeaponSimComponent>()->OnTriggerWeapon();
    match.Step();
  }
  hero.Get<WeaponSimComponent>()->OnWeaponReleased();
  match.Step(60);
  EXPECT_GT(shots.GetCount(), 3);
  EXPECT_EQ(server_shots->GetCount(), shots.GetCount());
  EXPECT_EQ(match.Compare(), "");
}

TEST(Match, BothAgreeAtRestWhateverHappensAndGetsLost) {
  for (uint32_t seed = 1; seed <= 16; seed++) {
    SCOPED_TRACE(seed);
    TestMatch match({.Line = {.Delay = 0.15, .Jitter = 0.05, .Loss = 0.1, .Seed = seed}});
    match.Step(60);
    ASSERT_TRUE(match.GetHero());
    std::mt19937 random(seed);
    for (int step = 0; step < 600; step++) {
      Entity& hero = *match.GetHero();
      ActAtRandom(random, hero, match.GetClientCopy(match.GetEnemy()));
      match.OnServer([&] {
        for (Entity* fighter : {&match.GetEnemy(), &match.GetServerCopy(hero)}) {
          auto& health = *fighter->Get<HealthSimComponent>();
          health.SetMinimumHealth(1);
          if (health.GetPercentHealth() < 0.3F) health.SetPercentHealth(1);
        }
        ActAtRandom(random, match.GetEnemy(), match.GetServerCopy(hero));
      });
      match.Step();
    }
    match.GetHero()->Get<WeaponSimComponent>()->OnWeaponReleased();
    match.OnServer([&] { match.GetEnemy().Get<WeaponSimComponent>()->OnWeaponReleased(); });
    match.Step(300);
    EXPECT_EQ(match.Compare(), "");
  }
}

}  // namespace Vantor
