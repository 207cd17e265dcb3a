// Tests the abilities of the sample game's heroes with the real scripts and content of that game.

#include <gtest/gtest.h>

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_utils.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/targetable_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/mission_loader.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/sample_files.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr int kSecond = 20;

class Heroes : public testing::Test {
 protected:
  void TearDown() override { EXPECT_EQ(world.GetErrors(), std::vector<std::string>()); }

  /// Adds a character with all upgrade slots unlocked. Characters of team 'b' face in the direction
  /// of -z.
  Entity& Add(const std::string& uid, char team, const Vector3& place, int player = -1) {
    return world.AddFighter(
        uid, team, place,
        {.Facing = team == 'a' ? 0.F : 180.F, .PlayerNumber = player, .Level = 10});
  }
  /// Adds a tag team on side 'a'. The first character is in play, the second one on the bench.
  std::pair<Entity&, Entity&> AddTeam(const std::string& first, const std::string& second) {
    Entity* const team[] = {&Add(first, 'a', {}, 0), &Add(second, 'a', {}, 0)};
    PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 0, "", 'a',
                                            team, "", false);
    world.Step();
    return {*team[0], *team[1]};
  }
  static void Swap(int index) {
    PlayerManagerComponent::Find(0)->PerformTagTeamSwap(index, false, {});
  }

  bool Use(Entity& hero, const Entity& target) {
    world.Aim(hero, target);
    world.Step(2);
    return hero.Get<AbilitySimComponent>()->TryActivateAbility();
  }
  static uint32_t Count(const Entity& entity, const char* buff) {
    return entity.Get<BuffSimComponent>()->GetTotalStacks({}, buff);
  }
  static void SetHealth(const Entity& entity, int health) {
    entity.Get<HealthSimComponent>()->SetCurrentHealth(health);
  }
  static int GetLoss(const Entity& entity) {
    return entity.Get<HealthSimComponent>()->GetMaxHealth() - TestWorld::GetHealth(entity);
  }
  /// Fires one shot and returns the damage of its hit. Later damage by burning isn't included.
  int Shoot(Entity& shooter, const Entity& target) {
    const int before = world.GetHealth(target);
    world.Shoot(shooter, target);
    world.Step(15);
    return before - world.GetHealth(target);
  }

  struct Volley {
    int Seconds = 60;
    bool AvoidsOverheating = true;
    /// A buff that the shooter has during the whole time; null for none.
    const char* Buff = nullptr;
  };
  int CountShots(Entity& shooter, const Volley& volley) {
    auto& weapon = *shooter.Get<WeaponSimComponent>();
    int shots = 0;
    EventLog log(EventId::WeaponShotFired);
    log.OnSent = [&](Entity& who) { shots += &who == &shooter; };
    for (int step = 0; step < volley.Seconds * kSecond; step++) {
      if (volley.Buff)
        GameService::GetSim().BuffController->ApplyBuffStack({}, shooter, volley.Buff);
      const float next_heat =
          weapon.GetHeatValue() + static_cast<float>(weapon.GetTotalHeatPerShot());
      const bool rests = volley.AvoidsOverheating && next_heat >= WeaponSimComponent::MAX_HEAT;
      const bool is_charged = weapon.GetInfo().IsChargeShot && weapon.GetChargePct() >= 1;
      if (weapon.IsTriggerHeld() && (rests || is_charged)) weapon.OnWeaponReleased();
      if (!weapon.IsTriggerHeld() && !rests && !is_charged) weapon.OnTriggerWeapon();
      world.Step();
    }
    weapon.OnWeaponReleased();
    return shots;
  }

  /// Describes the state of the character's ability, capabilities and protection.
  static std::string DescribeHolds(const Entity& e) {
    return Format(
        "ability {0}, weapon {1}, moves {2}, aims {3}, swaps {4}, targetable {5}, shielded {6},",
        e.Get<AbilitySimComponent>()->IsActive(), e.Get<WeaponSimComponent>()->IsEnabled(),
        e.Get<MovementSimComponent>()->IsEnabled(), e.Get<LookSimComponent>()->IsEnabled(),
        !e.Has<TagTeamSwapComponent>() || e.Get<TagTeamSwapComponent>()->IsEnabled(),
        e.Get<TargetableSimComponent>()->IsTargetable(),
        GameService::GetSim().ProjectileProtectionController->GetProtectionFromPosition(
            e.Get<LocationSimComponent>()->GetPosition() + Vector3{0, 1, 1}, nullptr, {}) !=
            nullptr);
  }
  /// Like `DescribeHolds`, but also lists the character's tags and buffs.
  static std::string Describe(const Entity& e) {
    std::string text = DescribeHolds(e);
    for (const std::string& tag : e.Get<TagSimComponent>()->GetTags().GetItems()) text += " " + tag;
    for (const auto& buff : e.Get<BuffSimComponent>()->GetBuffs()) {
      text += " " + buff->GetInfo().Uid;
    }
    return text;
  }
  static std::string DescribeWorld() {
    return Format("objects {0}, shots {1}, timelines {2}",
                  TestWorld::GetMap().GetDynamicObjectManager().GetEntities().size(),
                  GameService::Get().ProjectileManager->GetLiveCount(),
                  GameService::GetSim().TimelineManager->GetRunningCount());
  }

  TestWorld world{TestWorld::SAMPLE_CONTENT};
};

class EachHero : public Heroes, public testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(, EachHero, testing::ValuesIn(GetHeroes()),
                         [](const auto& hero) { return hero.param; });

TEST_P(EachHero, CanUseItsAbilityTwiceAndAllEffectsEnd) {
  auto [hero, partner] = AddTeam(GetParam(), "charBailiff");
  const Entity& enemy = Add("charOsric", 'b', {0, 0, 10});
  world.Step(2 * kSecond);
  const auto describe = [&, &hero = hero, &partner = partner] {
    return Describe(hero) + "\n" + Describe(partner) + "\n" + Describe(enemy) + "\n" +
           DescribeWorld();
  };
  const std::string before = describe();
  std::string first_use;
  for (int use = 0; use < 2; use++) {
    ASSERT_TRUE(Use(hero, enemy));
    world.Step(kSecond + 10);
    EXPECT_NE(describe(), before);
    if (use == 0) first_use = describe();
    EXPECT_EQ(describe(), first_use);
    world.Step(25 * kSecond);
    EXPECT_EQ(describe(), before);
  }
}

TEST_P(EachHero, CanDieWhileUsingItsAbilityAndAllEffectsEnd) {
  const Entity& enemy = Add("charOsric", 'b', {0, 0, 10});
  world.Step();
  const std::string before = Describe(enemy) + DescribeWorld();
  for (const int steps_to_live : {0, 3, 10}) {
    SCOPED_TRACE(steps_to_live);
    Entity& hero = world.AddFighter(GetParam(), 'a', {});
    world.Step();
    const std::string whole = DescribeHolds(hero);
    ASSERT_TRUE(Use(hero, enemy));
    world.Step(steps_to_live);
    SetHealth(hero, 0);
    world.Step();
    EXPECT_EQ(DescribeHolds(hero), whole);
    world.Destroy(hero);
    world.Step(15 * kSecond);
    EXPECT_EQ(Describe(enemy) + DescribeWorld(), before);
  }
}

TEST_P(EachHero, FiresMoreShotsIfTheWeaponNeverOverheats) {
  Entity& hero = Add(GetParam(), 'a', {});
  if (hero.Get<WeaponSimComponent>()->GetInfo().IsChargeShot) GTEST_SKIP() << "it has no heat";
  const int held = CountShots(hero, {.AvoidsOverheating = false});
  world.Step(15 * kSecond);
  EXPECT_GT(CountShots(hero, {}), held * 21 / 20);
}

TEST_P(EachHero, FiresFewerShotsWithTheSneezingBuff) {
  if (GetParam() == "charOsric") GTEST_SKIP() << "a machine has no nose";
  Entity& hero = Add(GetParam(), 'a', {});
  const int well = CountShots(hero, {.Seconds = 12});
  world.Step(15 * kSecond);
  EXPECT_LT(CountShots(hero, {.Seconds = 12, .Buff = "buff_sneezing"}), well);
}

TEST_F(Heroes, RooksShieldOnlyBlocksEnemyProjectiles) {
  Entity& rook = Add("charRook", 'a', {});
  Entity& enemy = Add("charOsric", 'b', {0, 0, 10});
  ASSERT_TRUE(Use(rook, enemy));
  EXPECT_EQ(Shoot(enemy, rook), 0);
  EXPECT_GT(Shoot(rook, enemy), 0);
  world.Step(5 * kSecond);
  EXPECT_EQ(GetLoss(rook), 0);
  EXPECT_GT(Shoot(enemy, rook), 0);
}

TEST_F(Heroes, ProjectilesBlockedByRooksShieldDontDamageRook) {
  for (const char* uid : {"charTansy", "charCabinet", "charEmber"}) {
    for (const float distance : {7.F, 10.F, 13.F}) {
      SCOPED_TRACE(Format("{0} at {1}", uid, distance));
      Entity& rook = Add("charRook", 'a', {});
      Entity& enemy = Add(uid, 'b', {0, 0, distance});
      ASSERT_TRUE(Use(rook, enemy));
      world.Step(2);
      if (uid == std::string("charEmber")) {
        EXPECT_TRUE(Use(enemy, rook)) << "the rocket";
      } else {
        world.Shoot(enemy, rook);
      }
      world.Step(9 * kSecond);
      EXPECT_LE(GetLoss(rook), 15) << "she may be singed";
      EXPECT_FALSE(rook.Get<HealthSimComponent>()->IsInvulnerable());
      world.Destroy(rook);
      world.Destroy(enemy);
      world.Step(2 * kSecond);
    }
  }
}

TEST_F(Heroes, AMissionCanKeepRookInvulnerableAfterHerAbilityEnds) {
  Entity& rook = Add("charRook", 'a', {});
  ASSERT_TRUE(Use(rook, Add("charOsric", 'b', {0, 0, 10})));
  world.Step(kSecond);
  rook.Get<HealthSimComponent>()->SetInvulnerable(true);
  world.Step(9 * kSecond);
  EXPECT_TRUE(rook.Get<HealthSimComponent>()->IsInvulnerable());
}

TEST_F(Heroes, RooksPassiveProtectsHerWholeTeam) {
  const auto [rook, partner] = AddTeam("charRook", "charEmber");
  const Entity& troop = Add("charDockhand", 'a', {3, 0, 0});
  const Entity& enemy = Add("charDockhand", 'b', {0, 0, 9});
  EXPECT_EQ(Count(rook, "buff_wall_front"), 1U);
  for (const Entity* e : {&std::as_const(partner), &troop, &enemy}) {
    EXPECT_EQ(Count(*e, "buff_town_wall"), e == &enemy ? 0U : 1U);
  }
}

TEST_F(Heroes, MeleeAttacksOfRookAndMarrowStunTheTarget) {
  for (const auto& [uid, buff] :
       {std::pair("charRook", "buff_dazed"), {"charMarrow", "buff_hooked"}}) {
    SCOPED_TRACE(uid);
    Entity& hero = Add(uid, 'a', {});
    Entity& bailiff = Add("charBailiff", 'b', {0, 0, 10});
    ASSERT_TRUE(MeleeUtils::StartMeleeAttack(hero, &bailiff));
    world.Step(2 * kSecond);
    EXPECT_EQ(Count(bailiff, buff), 1U);
    EXPECT_GT(GetLoss(bailiff), 0);
    EXPECT_GT(GetLoss(hero), 0) << "the bailiff strikes back";
    world.Step(4 * kSecond);
    EXPECT_TRUE(bailiff.Get<MovementSimComponent>()->IsEnabled());
    world.Destroy(hero);
    world.Destroy(bailiff);
  }
}

TEST_F(Heroes, EmbersRocketDamagesAnAreaAndExplodesAgain) {
  Entity& ember = Add("charEmber", 'a', {});
  const Entity& target = Add("charOsric", 'b', {0, 0, 12});
  const Entity& near = Add("charOsric", 'b', {2.5F, 0, 12});
  const Entity& far = Add("charOsric", 'b', {8, 0, 12});
  EXPECT_FALSE(ember.Get<AbilitySimComponent>()->TryActivateAbility()) << "it needs a target";
  ASSERT_TRUE(Use(ember, target));
  const auto& place = *ember.Get<LocationSimComponent>();
  world.Step(kSecond / 2);
  EXPECT_GT(place.GetHeightOffset(), 0.3F) << "the recoil takes her off her feet";
  world.Step(kSecond * 5 / 2);
  EXPECT_FLOAT_EQ(place.GetHeightOffset(), 0);
  EXPECT_EQ(Count(near, "buff_singed"), 1U);
  EXPECT_GT(GetLoss(near), 200);
  EXPECT_GT(GetLoss(target), GetLoss(near));
  EXPECT_EQ(GetLoss(far), 0);
  EXPECT_FALSE(ember.Get<AbilitySimComponent>()->IsActive());
}

TEST_F(Heroes, EmbersShotsBurnTheTargetWhileSheKeepsFiring) {
  Entity& ember = Add("charEmber", 'a', {});
  const Entity& boss = Add("charAuditor", 'b', {0, 0, 9});
  int burns = 0;
  EventObservers events;
  events.OnSim(EventId::EntityDamaged, [&](const EntityDamagedEventInfo& info) {
    burns += info.Attacked == &boss && !info.ProjectileEntity;
  });
  world.Aim(ember, boss);
  world.Step(2);
  ember.Get<WeaponSimComponent>()->OnTriggerWeapon();
  world.Step(4 * kSecond);
  EXPECT_GE(burns, 3);
  ember.Get<WeaponSimComponent>()->OnWeaponReleased();
  burns = 0;
  world.Step(9 * kSecond);
  EXPECT_GE(burns, 2) << "it goes on for a while";
  EXPECT_LE(burns, 3);
}

TEST_F(Heroes, SwappingHeroesCanHealOrStrengthenThem) {
  const auto [tansy, ember] = AddTeam("charTansy", "charEmber");
  SetHealth(tansy, 300);
  Swap(1);
  world.Step(2 * kSecond + 1);
  EXPECT_EQ(Count(ember, "buff_bright_evening"), 1U);
  EXPECT_EQ(world.GetHealth(tansy),
            300 + 2 * (tansy.Get<HealthSimComponent>()->GetMaxHealth() * 2 / 100));
  Swap(0);
  EXPECT_EQ(Count(tansy, "buff_full_stomach"), 0U);
  EXPECT_EQ(Count(ember, "buff_full_stomach"), 1U);
}

TEST_F(Heroes, VespersAbilitySlowsEnemiesAndIncreasesHerDamage) {
  Entity& vesper = Add("charVesper", 'a', {});
  const Entity& enemy = Add("charOsric", 'b', {0, 0, 14});
  const Entity& ally = Add("charRook", 'a', {2, 0, 14});
  world.Step();
  const float speed = enemy.Get<MovementSimComponent>()->GetTotalSpeed();
  const int plain = Shoot(vesper, enemy);
  ASSERT_TRUE(Use(vesper, enemy));
  world.Step(2 * kSecond);
  EXPECT_NEAR(enemy.Get<MovementSimComponent>()->GetTotalSpeed(), speed * 0.65F, 0.002F);
  EXPECT_EQ(Count(ally, "buff_final_notice"), 0U);
  EXPECT_GT(Shoot(vesper, enemy), plain * 5 / 4);
}

TEST_F(Heroes, VespersAbilityIsReadySoonerWhenAlliesDie) {
  const auto [vesper, partner] = AddTeam("charVesper", "charRook");
  auto& ability = *vesper.Get<AbilitySimComponent>();
  for (const char team : {'b', 'a'}) {
    ability.SetCooldown(1);
    // Each death of an ally may end the cooldown. After failures the chance rises, to 100 % at the
    // fourth death.
    for (int i = 0; i < 4; i++) SetHealth(Add("charDockhand", team, {9, 0, 9}), 0);
    world.Step();
    EXPECT_EQ(ability.IsInCooldown(), team == 'b');
  }
}

TEST_F(Heroes, MarrowsFogBlindsNearbyEnemiesExceptBosses) {
  Entity& marrow = Add("charMarrow", 'a', {});
  Entity& near = Add("charEmber", 'b', {0, 0, 10});
  const Entity& far = Add("charEmber", 'b', {0, 0, 30});
  const Entity& boss = Add("charAuditor", 'b', {8, 0, 5});
  const Entity& ally = Add("charEmber", 'a', {-3, 0, 0});
  world.Aim(near, marrow);
  ASSERT_TRUE(Use(marrow, near));
  world.Step();
  for (const Entity* e : {&std::as_const(near), &far, &boss, &ally}) {
    EXPECT_EQ(e->Get<LookSimComponent>()->IsEnabled(), e != &near);
  }
  EXPECT_NE(near.Get<TargetSimComponent>()->GetTarget(), &marrow);
}

TEST_F(Heroes, MarrowsShotsSometimesHealHim) {
  Entity& marrow = Add("charMarrow", 'a', {});
  const Entity& boss = Add("charAuditor", 'b', {0, 0, 10});
  SetHealth(marrow, 100);
  constexpr int kShots = 24;
  for (int i = 0; i < kShots; i++) {
    Shoot(marrow, boss);
    marrow.Get<WeaponSimComponent>()->SetHeatValue(0);
  }
  const int bites = (world.GetHealth(marrow) - 100) / 40;
  EXPECT_GT(bites, 0);
  EXPECT_LT(bites, kShots / 2);
}

TEST_F(Heroes, TansysAbilityHealsTheTeamAndPreventsBurning) {
  const auto [tansy, partner] = AddTeam("charTansy", "charRook");
  Entity& enemy = Add("charEmber", 'b', {0, 0, 10});
  Shoot(enemy, tansy);
  ASSERT_EQ(Count(tansy, "buff_singed"), 1U);
  SetHealth(partner, 100);
  SetHealth(enemy, 100);
  ASSERT_TRUE(Use(tansy, enemy));
  world.Step(kSecond);
  Shoot(enemy, tansy);
  EXPECT_EQ(Count(tansy, "buff_singed"), 0U);
  world.Step(6 * kSecond);
  EXPECT_GT(world.GetHealth(partner), 350);
  EXPECT_EQ(world.GetHealth(enemy), 100);
}

TEST_F(Heroes, OsricTakesLessDamageWhileDeflecting) {
  Entity& osric = Add("charOsric", 'a', {});
  Entity& enemy = Add("charVesper", 'b', {0, 0, 10});
  const int plain = Shoot(enemy, osric);
  world.Step(2 * kSecond);
  osric.Get<StanceSimComponent>()->CommandSwitchToDeflect();
  EXPECT_NEAR(Shoot(enemy, osric), plain / 2, 1);
  world.Step(2 * kSecond);
  EXPECT_EQ(Count(osric, "buff_counter_closed"), 0U);

  ASSERT_TRUE(Use(osric, enemy));
  EXPECT_EQ(Shoot(enemy, osric), 0);
  EXPECT_GT(GetLoss(enemy), 0);
}

TEST_F(Heroes, OsricsShotsStackABuffUpToFiveTimes) {
  Entity& osric = Add("charOsric", 'a', {});
  const Entity& boss = Add("charAuditor", 'b', {0, 0, 10});
  std::vector<int> blows;
  for (int i = 0; i < 7; i++) blows.push_back(Shoot(osric, boss));
  EXPECT_TRUE(std::ranges::is_sorted(blows));
  EXPECT_GT(blows[5], blows[0] * 6 / 5);
  EXPECT_EQ(blows[6], blows[5]);
}

TEST_F(Heroes, GeeseGetABuffWhenTheyAreHurt) {
  Entity& rook = Add("charRook", 'a', {});
  Entity& goose = Add("charGoose", 'b', {0, 0, 6});
  Entity& other = Add("charGoose", 'b', {20, 0, 6});
  world.Step(2);
  EXPECT_EQ(Count(goose, "buff_ruffled"), 0U);
  EXPECT_GT(Shoot(rook, goose), 0);
  EXPECT_EQ(Count(goose, "buff_ruffled"), 1U);
  EXPECT_EQ(Count(other, "buff_ruffled"), 0U);
  world.Step(5 * kSecond);
  EXPECT_EQ(Count(goose, "buff_ruffled"), 0U);
}

}  // namespace
}  // namespace Vantor
