// Tests the effect of each hero's upgrades in a fight.

#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <iostream>
#include <map>

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_service.h"
#include "loaders/mission_loader.h"
#include "player_model/model/character_data.h"
#include "teams/player_manager_component.h"
#include "testing/sample_files.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

constexpr int kStepsPerSecond = 20;

/// A test fight: a hero of level 20 and rank 5, a partner on the bench, and an enemy in front of
/// the hero. The hero's upgrade in `slot` has the given tier; all others have tier 1.
class Trial {
 public:
  Trial(const std::string& uid, int slot, int tier)
      : hero_(Add(uid, 'a', 0, {.Upgrades = tier, .Slot = slot})),
        partner_(Add("charBailiff", 'a', 0)),
        enemy_(Add("charVesper", 'b', 10)) {
    // The position in this array is the index that `Swap` takes: 0 is the hero, 1 the partner.
    Entity* const team[] = {&hero_, &partner_};
    PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 0, "", 'a',
                                            team, "", false);
    world_.Step(2);
  }

  // Each of these functions measures one effect of the hero's upgrade. The result increases with
  // the upgrade's tier.

  double GetBlow() { return Shoot(hero_, enemy_); }
  // Damage taken falls as the tier rises, so it is inverted: 100 damage gives 1000, and 75 damage
  // gives 1333.
  double GetToughness() { return 1e5 / Shoot(enemy_, hero_); }
  double GetTeamsToughness() {
    Swap(1);
    return 1e5 / Shoot(enemy_, partner_);
  }
  double GetAbilitySteps() {
    return Count([this] { return hero_.Get<AbilitySimComponent>()->IsActive(); });
  }
  double GetBlindSteps() {
    return Count([this] { return enemy_.Get<BuffSimComponent>()->HasBuff({}, "buff_fog"); });
  }
  double GetBlowOnNotice() {
    UseAbility();
    world_.Step(kStepsPerSecond);
    return Shoot(hero_, enemy_);
  }
  double GetAbilityDamage() {
    const int before = TestWorld::GetHealth(enemy_);
    UseAbility();
    world_.Step(6 * kStepsPerSecond);
    return before - TestWorld::GetHealth(enemy_);
  }
  double GetAbilityRate() {
    // A shorter cooldown is better, so the inverse is returned: 20000 gives 50, and 16000 gives
    // 62.5.
    return 1e6 / hero_.Get<AbilitySimComponent>()->GetTotalAbilityCooldown();
  }
  double GetSpeed() { return hero_.Get<MovementSimComponent>()->GetTotalSpeed(); }
  /// How often an ally's death ends the cooldown of the hero's ability, in percent.
  double GetReturns() {
    auto& ability = *hero_.Get<AbilitySimComponent>();
    int returns = 0;
    // Each round starts a cooldown, kills the partner and checks two steps later whether the
    // cooldown is over. The partner is revived to die again in the next round. Of 400 rounds, 134
    // returns give 33.5 percent.
    for (int i = 0; i < 400; i++) {
      ability.SetCooldown(1);
      SetHealth(partner_, 0);
      world_.Step(2);
      returns += !ability.IsInCooldown();
      partner_.Get<HealthSimComponent>()->Revive();
      world_.Step();
    }
    return returns / 4.0;
  }
  double GetShots() {
    auto& weapon = *hero_.Get<WeaponSimComponent>();
    int shots = 0;
    EventLog log(EventId::WeaponShotFired);
    log.OnSent = [&](Entity& who) { shots += &who == &hero_; };
    world_.Aim(hero_, enemy_);
    for (int step = 0; step < 120 * kStepsPerSecond; step++) {
      SetHealth(enemy_, 1000);
      // The trigger is released when one more shot would bring the heat to 100: with 10 heat per
      // shot, at 90. It is pulled again once there is room for a shot, so the count includes the
      // pauses.
      const bool is_hot = weapon.GetHeatValue() + weapon.GetTotalHeatPerShot() >= 100;
      if (is_hot) weapon.OnWeaponReleased();
      if (!is_hot && !weapon.IsTriggerHeld()) weapon.OnTriggerWeapon();
      world_.Step();
    }
    return shots;
  }
  double GetPartnersFirstBlow() {
    Swap(1);
    world_.Step(5);
    return Shoot(partner_, enemy_);
  }
  /// The sum of a harpoon's damage and the health that its hit gives to the shooter.
  double GetCatch() {
    SetHealth(hero_, 100);
    int blow = 0;
    // Repeats the shot until the hero's health changes, at most 100 times, without letting heat
    // build up between shots. A last blow of 50 that raises the health from 100 to 130 gives 80.
    for (int i = 0; i < 100 && TestWorld::GetHealth(hero_) == 100; i++) {
      hero_.Get<WeaponSimComponent>()->SetHeatValue(0);
      blow = Shoot(hero_, enemy_);
    }
    return blow + TestWorld::GetHealth(hero_) - 100;
  }
  double GetLastStamp() {
    double blow = 0;
    // Only the sixth blow is returned. `Shoot` restores the enemy's health each time, so the blows
    // do not add up.
    for (int i = 0; i < 6; i++) blow = Shoot(hero_, enemy_);
    return blow;
  }
  double GetAbilityHealing() {
    UseAbility();
    return GetHealing(partner_, 10);
  }
  double GetOwnHealing() { return GetHealing(hero_, 40); }
  double GetBenchHealing() {
    Swap(1);
    Swap(0);
    return GetHealing(partner_, 20);
  }

 private:
  Entity& Add(const std::string& uid, char team, float distance, TestFighter fighter = {}) {
    // These fields replace whatever the caller passes, but its `Upgrades` and `Slot` are kept.
    // Only team 'a' belongs to player 0, whose manager `Swap` looks up.
    fighter.Facing = team == 'a' ? 0 : 180;
    fighter.PlayerNumber = team == 'a' ? 0 : -1;
    fighter.Level = 20;
    fighter.Rank = 5;
    return world_.AddFighter(uid, team, {0, 0, distance}, fighter);
  }
  static void SetHealth(const Entity& entity, int health) {
    entity.Get<HealthSimComponent>()->SetCurrentHealth(health);
  }
  static void Swap(int index) {
    PlayerManagerComponent::Find(0)->PerformTagTeamSwap(index, false, {});
  }
  // The 25 steps, or 1.25 seconds, give the shot time to land. The target's health is set to 1000
  // first, so earlier damage does not count, and a remaining 880 means a blow of 120.
  int Shoot(Entity& shooter, const Entity& target) {
    SetHealth(target, 1000);
    world_.Shoot(shooter, target);
    world_.Step(25);
    return 1000 - TestWorld::GetHealth(target);
  }
  void UseAbility() {
    world_.Aim(hero_, enemy_);
    world_.Step(2);
    EXPECT_TRUE(hero_.Get<AbilitySimComponent>()->TryActivateAbility());
  }
  // Looks only at the 200 steps after the ability's use: a condition that holds for 3.5 seconds of
  // them gives 70, and one that outlasts them gives at most 200.
  double Count(const std::function<bool()>& condition) {
    UseAbility();
    int steps = 0;
    for (int i = 0; i < 10 * kStepsPerSecond; i++) {
      world_.Step();
      steps += condition();
    }
    return steps;
  }
  double GetHealing(const Entity& patient, int seconds) {
    SetHealth(patient, 100);
    world_.Step(seconds * kStepsPerSecond);
    return TestWorld::GetHealth(patient) - 100;
  }

  // Must stay ahead of the fighters: members are initialized in the order of their declaration,
  // and `Add` already uses the world to create them.
  TestWorld world_{TestWorld::SAMPLE_CONTENT};
  Entity& hero_;
  Entity& partner_;
  Entity& enemy_;
};

using Measure = double (Trial::*)();

/// For each hero, the functions that measure the upgrades of its special ability and of its two
/// passive abilities.
const std::map<std::string, std::array<Measure, 3>> kWorth = {
    {"charRook", {&Trial::GetAbilitySteps, &Trial::GetToughness, &Trial::GetTeamsToughness}},
    {"charVesper", {&Trial::GetBlowOnNotice, &Trial::GetSpeed, &Trial::GetReturns}},
    {"charEmber", {&Trial::GetAbilityDamage, &Trial::GetShots, &Trial::GetPartnersFirstBlow}},
    {"charMarrow", {&Trial::GetBlindSteps, &Trial::GetAbilityRate, &Trial::GetCatch}},
    {"charTansy", {&Trial::GetAbilityHealing, &Trial::GetOwnHealing, &Trial::GetBenchHealing}},
    {"charOsric", {&Trial::GetAbilitySteps, &Trial::GetShots, &Trial::GetLastStamp}},
};

class Upgrades : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(, Upgrades, testing::ValuesIn(GetHeroes()),
                         [](const auto& hero) { return hero.param; });

TEST_P(Upgrades, TheHighestTierIsOneThirdStrongerThanTheLowest) {
  ASSERT_TRUE(kWorth.contains(GetParam())) << "a new hero needs a row in kWorth";
  const auto [ability, habit, calling] = kWorth.at(GetParam());
  // The index is the upgrade slot. The first two slots are measured in the same way for every
  // hero, the other three by the hero's row in `kWorth`.
  const Measure measures[] = {&Trial::GetBlow, &Trial::GetToughness, ability, habit, calling};
  for (int slot = 0; slot < TarvoShared::CharacterData::SLOT_COUNT; slot++) {
    SCOPED_TRACE(slot);
    const auto measure = [&](int tier) {
      // A new fight for each tier keeps the buffs, cooldowns and lost health of one measurement
      // out of the next.
      Trial trial(GetParam(), slot, tier);
      return (trial.*measures[slot])();
    };
    const double first = measure(1);
    const double middle = measure(10);
    const double last = measure(20);
    // Accepts ratios from 1.25 to 1.43, such as 100 to 134. The strict comparisons below also
    // reject an upgrade whose middle tier equals the first or the last.
    EXPECT_NEAR(last / first, 1.34, 0.09);
    EXPECT_GT(middle, first);
    EXPECT_LT(middle, last);
    if (std::getenv("VANTOR_LONG_FIGHTS")) {
      std::cout << Format("{0,-11} slot {1} {2,7:F0} {3,7:F0} {4,7:F0}  x {5:F2}\n", GetParam(),
                          slot + 1, first, middle, last, last / first);
    }
  }
}

}  // namespace
}  // namespace Vantor
